import { useWindowDimensions } from 'react-native';

/** Maximum width of the app. In wide windows, it is a column in the middle. */
export const COLUMN_WIDTH = 600;

/** Returns the width of the app's screens. The window may be wider. */
export const useColumnWidth = (): number => Math.min(useWindowDimensions().width, COLUMN_WIDTH);
