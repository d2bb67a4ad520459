import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';

export type Sender = 'user' | 'role';

const FRAMES: Record<Sender, string> = {
  user: 'rounded-tr-none border-bubble-self bg-bubble-self',
  role: 'rounded-tl-none border-border bg-bubble-other',
};

interface BubbleFrameProps {
  sender: Sender;
  className?: string;
  children: ReactNode;
}

/** The bubble around what somebody says. Its content brings its own text colour. */
export const BubbleFrame = ({ sender, className, children }: BubbleFrameProps) => (
  <View className={cn('rounded-2xl border px-4 py-2', FRAMES[sender], className)}>{children}</View>
);
