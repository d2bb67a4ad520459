/** The part of the browser's Navigation API that the app uses. */
interface NavigationApi {
  currentEntry: { index: number } | null;
  entries: () => { sameDocument: boolean }[];
}

/** Returns undefined in older browsers. */
export const getNavigationApi = (): NavigationApi | undefined =>
  (window as { navigation?: NavigationApi }).navigation;
