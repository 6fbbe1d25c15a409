/** How important a partner is, as the server numbers it. */
export const levels = ['A类', 'B类', 'C类', 'D类'].map((title, place) => ({title, id: String(place + 1)}))

/** The same for a list's filter. */
export const levelOptions = levels.map(({title, id}) => ({title, paramValue: id}))
