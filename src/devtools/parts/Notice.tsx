import { Text } from 'react-native';
import { cn } from '@/core/app';

const TONES = { warning: 'bg-gold/30', danger: 'bg-danger/20' };

export const Notice = ({ tone, text }: { tone: keyof typeof TONES; text: string }) => (
  <Text selectable className={cn('rounded-xl p-3 text-[14px] leading-5 text-text', TONES[tone])}>
    {text}
  </Text>
);
