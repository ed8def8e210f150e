// A program that does nothing and reports success.
int main(){}
