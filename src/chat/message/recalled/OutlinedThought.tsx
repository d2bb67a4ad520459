import { Text, View } from 'react-native';
import { getThoughtOutlineWidth, type RoleThoughtWithTextStyle } from './thoughts';

const OUTLINE_DIRECTIONS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
  [-0.7, -0.7],
  [0.7, -0.7],
  [-0.7, 0.7],
  [0.7, 0.7],
] as const;

/** A thought in black letters with a white outline, slightly rotated. */
export function OutlinedThought({ text, rotate, opacity, ...font }: RoleThoughtWithTextStyle) {
  const width = getThoughtOutlineWidth(font.fontSize);
  const style = { ...font, fontWeight: font.fontSize === 22 ? '700' : '600' } as const;
  return (
    <View
      className="mx-2 my-1 max-w-[160px]"
      style={{ opacity, transform: [{ rotate: `${rotate}deg` }] }}
    >
      <View aria-hidden className="absolute inset-0">
        {OUTLINE_DIRECTIONS.map(([x, y]) => (
          <Text
            key={`${x} ${y}`}
            allowFontScaling={false}
            className="absolute inset-x-0 text-center text-white"
            style={[style, { transform: [{ translateX: x * width }, { translateY: y * width }] }]}
          >
            {text}
          </Text>
        ))}
      </View>
      <Text allowFontScaling={false} className="text-center text-black" style={style}>
        {text}
      </Text>
    </View>
  );
}
