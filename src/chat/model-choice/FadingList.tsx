import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { OverlayGradient } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { useScrollOverflow } from '../topics/useScrollOverflow';

/** A scrollable list. The lower edge is faded while there are more rows below. */
export function FadingList({ label, children }: { label: string; children: ReactNode }) {
  const { colors } = useTheme();
  const { hasMoreBelow, scrollProps } = useScrollOverflow(1);

  return (
    <View className="w-full shrink">
      <ScrollView
        role="radiogroup"
        aria-label={label}
        className="max-h-[430px] w-full grow-0"
        contentContainerClassName="gap-3 pb-1"
        showsVerticalScrollIndicator={false}
        {...scrollProps}
      >
        {children}
      </ScrollView>
      {hasMoreBelow ? (
        <OverlayGradient
          colors={[rgbToRgba(colors.surface, 0), rgbToRgba(colors.surface, 1)]}
          style={styles.fade}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 164 },
});
