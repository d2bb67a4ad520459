/*
 * Renders a label as a small pill whose background colour follows its tone.
 */
import { Text } from 'react-native';
import { cn } from '@/core/app';
import type { Badge } from './updateStatus';

/**
 * The `Record` type makes a new tone in `Badge` a compile error until it has a class here.
 */
const TONE_CLASSES: Record<Badge['tone'], string> = {
  neutral: 'bg-text/10',
  active: 'bg-info/30',
  success: 'bg-success/30',
  warning: 'bg-gold/40',
  danger: 'bg-danger/30',
};

export const StatusBadge = ({ label, tone }: Badge) => (
  <Text
    className={cn(
      'overflow-hidden rounded-full px-2 py-1 text-[12px] text-text',
      TONE_CLASSES[tone],
    )}
  >
    {label}
  </Text>
);
