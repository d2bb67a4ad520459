/** The card of an alert, and of what looks like one, on a layer with `DIALOG_SPACE` at its sides. */
export const DIALOG_CARD = 'my-4 w-full max-w-[340px] shrink rounded-[28px]';
export const DIALOG_SPACE = 'px-8';
