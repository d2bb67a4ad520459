/*
 * Stacks fields in a rounded card and draws a line above every field but the first.
 */
import { Children, isValidElement, type ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';

interface FieldCardProps {
  className?: string;
  children: ReactNode;
}

/**
 * `Children.toArray` flattens nested lists and drops null and false, so a hidden field leaves no
 * empty row or stray line.
 */
export const FieldCard = ({ className, children }: FieldCardProps) => (
  <View className={cn('rounded-3xl bg-surface px-4', className)}>
    {Children.toArray(children).map((field, index) => (
      <View
        key={isValidElement(field) ? field.key : index}
        className={cn(index > 0 && 'border-t border-text/10')}
      >
        {field}
      </View>
    ))}
  </View>
);
