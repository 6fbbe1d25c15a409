export type CoverProps = {html: string; width: number}
