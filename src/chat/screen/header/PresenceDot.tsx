import { View } from 'react-native';
import { cn } from '@/core/app';

interface PresenceDotProps {
  busy: boolean;
  size: number;
}

export const PresenceDot = ({ busy, size }: PresenceDotProps) => (
  <View
    className={cn('rounded-full', busy ? 'bg-cancel' : 'bg-success')}
    style={{ width: size, height: size }}
  />
);
