/*
 * Groups content in a bordered card under a title, which has the heading role for screen readers.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';

interface SectionCardProps {
  title: string;
  /**
   * Left out if missing or empty, so that no blank line appears under the title.
   */
  note?: string;
  children: ReactNode;
}

export const SectionCard = ({ title, note, children }: SectionCardProps) => (
  <View className="gap-3 rounded-2xl border border-text/10 p-3">
    <View className="gap-1">
      <ThemedText type="moment" role="heading" className="font-semibold">
        {title}
      </ThemedText>
      {note ? (
        <ThemedText type="comment" className="text-text/70">
          {note}
        </ThemedText>
      ) : null}
    </View>
    {children}
  </View>
);
