/** A browser's window has no notch of its own. */
export const NotchLogoOverlay = () => null;
