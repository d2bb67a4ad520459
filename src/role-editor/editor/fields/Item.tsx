/*
 * Lays out a short input beside its label, and an optional description below both.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { FieldLabel } from './FieldLabel';

interface FieldRowProps {
  label: string;
  required?: boolean;
  description?: string;
  /**
   * Sits at the right edge, and wraps onto a line below the label if the two do not fit side by
   * side.
   */
  children: ReactNode;
}

/** A form field with its label on the left. */
export const Item = ({ label, required, description, children }: FieldRowProps) => (
  <View className="min-h-[54px] justify-center py-1">
    <View className="flex-row flex-wrap items-center justify-between gap-x-3">
      <FieldLabel text={label} required={required} />
      {children}
    </View>
    {description ? (
      <ThemedText type="comment" className="text-text/70">
        {description}
      </ThemedText>
    ) : null}
  </View>
);
