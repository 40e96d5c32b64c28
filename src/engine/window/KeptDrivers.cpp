/// The leak check names who allocated something only while their library is loaded, and graphics drivers
/// are let go before it looks: under it they stay.
#ifdef __SANITIZE_ADDRESS__
extern "C" int dlclose(void*)
{
    return 0;
}
#endif
