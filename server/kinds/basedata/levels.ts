/** How important a supplier or a client is. */
export const levels = {1: 'A类', 2: 'B类', 3: 'C类', 4: 'D类'}
