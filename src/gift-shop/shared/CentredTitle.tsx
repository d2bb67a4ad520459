import { View } from 'react-native';
import { FittedText } from '@/ui/kit/FittedText';

/** `Navbar` keeps at least this width free on each side of a custom title, in points. */
const RESERVED_SIDE_WIDTH = 40;
const GAP_BESIDE_TITLE = 8;

interface CentredTitleProps {
  title: string;
  /** The width of the buttons to the right of the title. */
  rightWidth: number;
  color: string;
}

/**
 * A title for `Navbar` that leaves space for wide buttons on the right. A long title first moves to
 * the left, and then gets a smaller font.
 */
export function CentredTitle({ title, rightWidth, color }: CentredTitleProps) {
  const spacerWidth = Math.max(0, rightWidth - RESERVED_SIDE_WIDTH + GAP_BESIDE_TITLE);
  const spacer = { flexGrow: 1, flexBasis: spacerWidth };
  return (
    <View className="w-full flex-row">
      {/* With this factor, the left spacer disappears before the title shrinks. */}
      <View style={{ ...spacer, flexShrink: 1e6 }} />
      <FittedText
        // Remount the text when the spacers change, because it only fits itself again when its parent
        // changes.
        key={spacerWidth}
        role="heading"
        minimumFontScale={0.65}
        className="shrink font-semibold [font-size:17px] [line-height:22px]"
        style={{ color }}
      >
        {title}
      </FittedText>
      <View style={spacer} />
    </View>
  );
}
