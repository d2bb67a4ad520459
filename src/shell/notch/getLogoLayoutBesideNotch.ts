import { WORDMARK_SIZE } from './AppNameLogo';

const MIN_LOGO_WIDTH = 50;
/** How far the centre of the logo is above the middle of the safe area, in points. */
const LOGO_VERTICAL_OFFSET = 4;

interface LogoLayoutBesideNotch {
  width: number;
  height: number;
  top: number;
}

export function getLogoLayoutBesideNotch(
  windowWidth: number,
  topInset: number,
): LogoLayoutBesideNotch {
  const width = Math.min(
    WORDMARK_SIZE.width,
    Math.max(MIN_LOGO_WIDTH, Math.round(windowWidth * 0.15)),
  );
  const height = Math.round((width * WORDMARK_SIZE.height) / WORDMARK_SIZE.width);
  return {
    width,
    height,
    top: Math.max(1, Math.round((topInset - height) / 2) - LOGO_VERTICAL_OFFSET),
  };
}
