// A phone's own engine knows all that the app and its libraries use.
