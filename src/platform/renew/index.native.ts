/** A phone has all of the app's code. */
export async function renewApp() {}
