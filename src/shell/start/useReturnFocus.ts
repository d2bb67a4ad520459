/** Phones keep their reading focus by themselves. */
export function useReturnFocus(): void {}
