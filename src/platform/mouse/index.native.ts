export const hasMouse = false
