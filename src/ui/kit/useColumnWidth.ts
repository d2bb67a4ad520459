import { useWindowDimensions } from 'react-native';

/** In wide windows the app stands in a column of this width. */
export const COLUMN_WIDTH = 600;

/** How wide screens are. The window may be wider. */
export const useColumnWidth = (): number => Math.min(useWindowDimensions().width, COLUMN_WIDTH);
