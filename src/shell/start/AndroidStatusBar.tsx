/** Renders nothing: only Android needs a style for its status bar. */
export const AndroidStatusBar = () => null;
