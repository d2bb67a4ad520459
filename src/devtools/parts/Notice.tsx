/*
 * Shows a message on a background coloured by its tone, as selectable text so that it can be
 * copied.
 */
import { Text } from 'react-native';
import { cn } from '@/core/app';

const TONE_CLASSES = { warning: 'bg-gold/30', danger: 'bg-danger/20' };

export const Notice = ({ tone, text }: { tone: keyof typeof TONE_CLASSES; text: string }) => (
  <Text
    selectable
    className={cn('rounded-xl p-3 text-[14px] leading-5 text-text', TONE_CLASSES[tone])}
  >
    {text}
  </Text>
);
