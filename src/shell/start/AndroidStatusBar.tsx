/**
 * Renders nothing on iPhones and in browsers. The component for Android is in
 * `AndroidStatusBar.android.tsx`.
 */
export const AndroidStatusBar = () => null;
