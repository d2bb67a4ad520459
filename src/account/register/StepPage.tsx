import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { ThemedText, useKeyboardSpace } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { RegisterProgressNavbar } from './RegisterProgressNavbar';
import { useRolesAhead } from './useRolesAhead';

interface StepPageProps {
  step: number;
  title: string;
  note?: string;
  /** Stays in sight above the keyboard. */
  foot: ReactNode;
  children: ReactNode;
}

/** No word stands alone in the last line, where the platform knows how. */
const BALANCED = 'text-center web:[text-wrap:balance]';

/** What all steps share: their ground, their place in the row, a title and the way on. */
export function StepPage({ step, title, note, foot, children }: StepPageProps) {
  useRolesAhead();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  return (
    <View className="flex-1 bg-surface">
      <LinearGradient
        colors={[rgbToRgba(colors.primary, 0.3), rgbToRgba(colors.primary, 0.2)]}
        style={StyleSheet.absoluteFill}
      />
      <RegisterProgressNavbar currentStep={step} />
      <Animated.View className="flex-1" style={useKeyboardSpace(bottom)}>
        <ScrollView
          className="flex-1"
          keyboardShouldPersistTaps="handled"
          contentContainerClassName="grow items-center px-6 pb-6 pt-6"
        >
          <ThemedText type="title" role="heading" className={BALANCED}>
            {title}
          </ThemedText>
          {note ? (
            <ThemedText type="md" className={cn(BALANCED, 'mt-2 leading-5 text-text/70')}>
              {note}
            </ThemedText>
          ) : null}
          {children}
        </ScrollView>
        <View className="gap-2 px-6 pt-2" style={{ paddingBottom: bottom + 16 }}>
          {foot}
        </View>
      </Animated.View>
    </View>
  );
}
