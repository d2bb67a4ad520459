/** Browsers have a button of their own. */
export function useBackKey(_onPress: (() => void) | undefined): void {}
