import { useWindowDimensions } from 'react-native';

/** Maximum width of the app. In wide windows, it is a column in the middle. */
export const MAX_APP_WIDTH = 600;

/** Returns the width of the app's screens. The window may be wider. */
export const useAppWidth = (): number => Math.min(useWindowDimensions().width, MAX_APP_WIDTH);
