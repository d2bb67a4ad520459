/** Does nothing in browsers. Use `useBrowserBackButton` there. */
export function useAndroidBackButton(_onPress: (() => void) | undefined): void {}
