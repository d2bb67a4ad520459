import { useState, type ReactNode } from 'react';
import { View } from 'react-native';

/** What a tile has room for. */
const ROOM = 104;

/** Shows a sample in the middle of its tile, smaller where a language needs more letters. */
export function FittedSample({ children }: { children: ReactNode }) {
  const [width, setWidth] = useState(ROOM);
  return (
    <View className="flex-1 items-center justify-center">
      <View className="w-[300px] items-center">
        <View
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
          style={{ transform: [{ scale: Math.min(1, ROOM / width) }] }}
        >
          {children}
        </View>
      </View>
    </View>
  );
}
