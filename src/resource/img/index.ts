import placeholder from './placeholder.png'

/** Pictures that come with the app. */
export const images = {
  /** Stands where there is no picture, or none yet. */
  placeholder,
}
