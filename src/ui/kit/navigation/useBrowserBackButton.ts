/** Does nothing on phones, where modals and the navigator handle the back button. */
export function useBrowserBackButton(_isActive: boolean, _onBack: () => void): void {}
