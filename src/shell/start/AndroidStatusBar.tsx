/** Only Android draws its status bar by the app's wishes from the first moment on. */
export const AndroidStatusBar = () => null;
