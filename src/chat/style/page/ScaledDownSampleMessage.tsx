import { useState, type ReactNode } from 'react';
import { View } from 'react-native';

const MAX_SAMPLE_WIDTH = 104;

/** Centres a sample in its tile. If the sample is too wide, scales it down. */
export function ScaledDownSampleMessage({ children }: { children: ReactNode }) {
  const [width, setWidth] = useState(MAX_SAMPLE_WIDTH);
  return (
    <View className="flex-1 items-center justify-center">
      <View className="w-[300px] items-center">
        <View
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
          style={{ transform: [{ scale: Math.min(1, MAX_SAMPLE_WIDTH / width) }] }}
        >
          {children}
        </View>
      </View>
    </View>
  );
}
