/** Browser windows have no notch. */
export const NotchLogoOverlay = () => null;
