/** Phones have a button of their own, which overlays and the navigator hear by themselves. */
export function useBrowserBack(_isActive: boolean, _onBack: () => void): void {}
