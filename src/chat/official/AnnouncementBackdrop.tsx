import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface AnnouncementBackdropProps {
  activeIndex: number;
  urls: string[];
}

const WHITE = '255 255 255';

/** The page takes its colour from the picture that is in view. */
export function AnnouncementBackdrop({ activeIndex, urls }: AnnouncementBackdropProps) {
  const { colors, colorScheme } = useTheme();
  const veil = colorScheme === 'dark' ? colors.background : WHITE;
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
        colors={[rgbToRgba(veil, 0.62), rgbToRgba(veil, 0.82), rgbToRgba(veil, 0.95)]}
        locations={[0, 0.45, 1]}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // The blur thins out towards the edges.
  beyondEdges: { transform: [{ scale: 1.15 }] },
});
