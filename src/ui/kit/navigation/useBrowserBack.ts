/** Does nothing on phones, where modals and the navigator handle the back button. */
export function useBrowserBack(_isActive: boolean, _onBack: () => void): void {}
