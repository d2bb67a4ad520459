/** Does nothing in browsers. Use `useBrowserBack` there. */
export function useBackKey(_onPress: (() => void) | undefined): void {}
