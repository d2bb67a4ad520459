import { Pressable, Text, View } from 'react-native';

interface RolePickerIndexBarProps {
  titles: string[];
  onPress: (index: number) => void;
}

/** An index with the first letters of the names. A press on a letter scrolls to its section. */
export const RolePickerIndexBar = ({ titles, onPress }: RolePickerIndexBarProps) => (
  <View
    pointerEvents="box-none"
    className="absolute inset-y-0 right-0.5 w-5 items-center justify-center"
  >
    {titles.map((title, index) => (
      <Pressable
        key={title}
        accessibilityRole="button"
        accessibilityLabel={title}
        // The largest touch area that neither overlaps with the rows on the left nor leaves the
        // screen on the right.
        hitSlop={{ left: 6, right: 2 }}
        className="h-[18px] w-5 shrink items-center justify-center rounded"
        onPress={() => onPress(index)}
      >
        <Text allowFontScaling={false} className="[font-size:14px] [line-height:18px] text-text/70">
          {title}
        </Text>
      </Pressable>
    ))}
  </View>
);
