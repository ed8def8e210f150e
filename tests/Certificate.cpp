/*
 * Makes a fresh P-256 key and a certificate signed with that same key, and returns both as PEM
 * text.
 */
#include "tests/Certificate.h"

#include <openssl/ec.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

server::Identity MakeCertificate(const char* host) {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  X509_set_version(certificate, X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  // Valid from an hour before now until an hour after.
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  X509_NAME* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1,
                             0);
  // Issuer and subject are the same name, as self-signing demands.
  X509_set_issuer_name(certificate, name);
  X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, host);
  X509_add_ext(certificate, names, -1);
  // The signature covers the fields above, so it comes after all of them.
  X509_sign(certificate, key, EVP_sha256());

  auto text = [](auto write) {
    BIO* memory = BIO_new(BIO_s_mem());
    write(memory);
    char* bytes = nullptr;
    // The bytes still belong to the BIO, so they are copied before it is freed.
    const long size = BIO_get_mem_data(memory, &bytes);
    std::string result(bytes, static_cast<size_t>(size));
    BIO_free(memory);
    return result;
  };
  server::Identity identity;
  identity.certificate = text([&](BIO* out) { PEM_write_bio_X509(out, certificate); });
  identity.key =
      text([&](BIO* out) { PEM_write_bio_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr); });
  // X509_add_ext stored a copy, so this one has to be freed here.
  X509_EXTENSION_free(names);
  X509_free(certificate);
  EVP_PKEY_free(key);
  return identity;
}
