/** Does nothing in browsers. Use `useBrowserBack` there. */
export function useAndroidBackButton(_onPress: (() => void) | undefined): void {}
