import { useState } from 'react';
import type { ScrollViewProps } from 'react-native';

/**
 * Returns props for a scroll view in a sheet. The view scrolls only if its content is taller than
 * the view. Otherwise, a drag moves the sheet.
 */
export function useScrollPropsIfContentOverflows(): ScrollViewProps {
  const [viewHeight, setViewHeight] = useState(0);
  const [contentHeight, setContentHeight] = useState(0);
  return {
    scrollEnabled: contentHeight > viewHeight + 1,
    onLayout: ({ nativeEvent }) => setViewHeight(nativeEvent.layout.height),
    onContentSizeChange: (_width, height) => setContentHeight(height),
  };
}
