/**
 * After an update of the server the scripts of an open page are gone: it is loaded anew. Without a network it stays, with
 * all that stands on it.
 */
export async function renewApp() {
  const answer = await fetch('/', {cache: 'no-store'})
  if (answer.ok) location.reload()
}
