import type {ReactNode, Ref} from 'react'

export type PushAsideProps = {
  ref?: Ref<{close: () => void}>
  /** Whether a finger or mouse can push it. */
  isMovable: boolean
  /** What then stands beside it, at the right. */
  behind: ReactNode
  /** It begins to open or to close. */
  onTurn: (isOpen: boolean) => void
  /** A mouse has come over it, or left it. */
  onHover: (isOver: boolean) => void
  children: ReactNode
}

/** In points: so far it must come to stay open. It goes half as far as the finger. */
export const enough = 40
export const friction = 2
