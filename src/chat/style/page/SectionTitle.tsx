/*
 * Lays out a heading with an optional element at the opposite end of the row. Long titles shrink,
 * which leaves room for that element.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';

interface SectionTitleProps {
  title: string;
  /** Shown beside the title. */
  children?: ReactNode;
}

export const SectionTitle = ({ title, children }: SectionTitleProps) => (
  <View className="min-h-11 flex-row items-center justify-between px-5">
    <ThemedText type="moment" role="heading" className="shrink font-semibold">
      {title}
    </ThemedText>
    {children}
  </View>
);
