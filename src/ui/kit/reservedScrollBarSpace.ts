import { Platform } from 'react-native';

/**
 * A style that always reserves space for the scroll bar in browsers. Pass it to each vertical
 * `FlashList` as `overrideProps.style`. Otherwise, a scroll bar that appears narrows the rows, which
 * changes their heights and can make the bar disappear again. React stops the app after 50 changes.
 */
export const RESERVED_SCROLL_BAR_SPACE: object | undefined =
  Platform.OS === 'web' ? { scrollbarGutter: 'stable' } : undefined;
