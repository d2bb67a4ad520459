import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { ThemedText, useKeyboardPadding } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { RegisterProgressNavbar } from './RegisterProgressNavbar';
import { usePrefetchRoleTemplates } from './usePrefetchRoleTemplates';

interface RegistrationStepPageProps {
  step: number;
  title: string;
  note?: string;
  /** Elements at the bottom of the page, which stay visible above the keyboard. */
  footer: ReactNode;
  children: ReactNode;
}

/**
 * Balances the lines of the title, so that the last line is not a single word. Only browsers
 * support this.
 */
const TITLE_CLASS = 'text-center web:[text-wrap:balance]';

/** The layout of all registration steps, with progress, title and a footer for the buttons. */
export function RegistrationStepPage({
  step,
  title,
  note,
  footer,
  children,
}: RegistrationStepPageProps) {
  usePrefetchRoleTemplates();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  return (
    <View className="flex-1 bg-surface">
      <LinearGradient
        colors={[rgbToRgba(colors.primary, 0.3), rgbToRgba(colors.primary, 0.2)]}
        style={StyleSheet.absoluteFill}
      />
      <RegisterProgressNavbar currentStep={step} />
      <Animated.View className="flex-1" style={useKeyboardPadding(bottom)}>
        <ScrollView
          className="flex-1"
          keyboardShouldPersistTaps="handled"
          contentContainerClassName="grow items-center px-6 pb-6 pt-6"
        >
          <ThemedText type="title" role="heading" className={TITLE_CLASS}>
            {title}
          </ThemedText>
          {note ? (
            <ThemedText type="md" className={cn(TITLE_CLASS, 'mt-2 leading-5 text-text/70')}>
              {note}
            </ThemedText>
          ) : null}
          {children}
        </ScrollView>
        <View className="gap-2 px-6 pt-2" style={{ paddingBottom: bottom + 16 }}>
          {footer}
        </View>
      </Animated.View>
    </View>
  );
}
