import { useState } from 'react';
import type { ScrollViewProps } from 'react-native';

/** Lets a scroll view scroll only while its content is too tall, so that a drag moves the sheet. */
export function useScrollWhenNeeded(): ScrollViewProps {
  const [space, setSpace] = useState(0);
  const [needed, setNeeded] = useState(0);
  return {
    scrollEnabled: needed > space + 1,
    onLayout: ({ nativeEvent }) => setSpace(nativeEvent.layout.height),
    onContentSizeChange: (_width, height) => setNeeded(height),
  };
}
