import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface AnnouncementBackdropProps {
  activeIndex: number;
  urls: string[];
}

const WHITE = '255 255 255';

/** A blurred copy of the visible image, which fills the background of the page. */
export function AnnouncementBackdrop({ activeIndex, urls }: AnnouncementBackdropProps) {
  const { colors, colorScheme } = useTheme();
  const overlayColor = colorScheme === 'dark' ? colors.background : WHITE;
  const image = urls[activeIndex] ?? urls[0];
  return (
    <View pointerEvents="none" className="overflow-hidden" style={StyleSheet.absoluteFill}>
      {image ? (
        <Image
          source={image}
          contentFit="cover"
          blurRadius={100}
          transition={350}
          accessibilityLabel=""
          style={[StyleSheet.absoluteFill, styles.beyondEdges]}
        />
      ) : null}
      <LinearGradient
        colors={[
          rgbToRgba(overlayColor, 0.62),
          rgbToRgba(overlayColor, 0.82),
          rgbToRgba(overlayColor, 0.95),
        ]}
        locations={[0, 0.45, 1]}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // Enlarge the image, so that its edges, where the blur is weaker, are outside the screen.
  beyondEdges: { transform: [{ scale: 1.15 }] },
});
