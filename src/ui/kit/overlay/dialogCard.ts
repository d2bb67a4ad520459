/** Class names of cards that look like an alert. Their parent needs `DIALOG_PADDING_CLASS`. */
export const DIALOG_CARD_CLASS = 'my-4 w-full max-w-[340px] shrink rounded-[28px]';
export const DIALOG_PADDING_CLASS = 'px-8';
