import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

interface AuthorPressProps {
  name: string;
  onPress?: () => void;
  /** The name beside the picture leads the same way, and is not told twice. */
  isSecond?: boolean;
  className?: string;
  children: ReactNode;
}

/** Leads to the author, if anywhere. Either way the press is not one on what lies below. */
export const AuthorPress = ({ name, onPress, isSecond, className, children }: AuthorPressProps) =>
  onPress ? (
    <Pressable
      role={isSecond ? undefined : 'button'}
      accessible={!isSecond}
      tabIndex={isSecond ? -1 : undefined}
      accessibilityLabel={isSecond ? undefined : name}
      className={className}
      onPress={onPress}
    >
      {children}
    </Pressable>
  ) : (
    <View className={className}>{children}</View>
  );
