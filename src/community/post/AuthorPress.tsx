import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

interface AuthorPressProps {
  name: string;
  onPress?: () => void;
  /**
   * Whether this is the second press target of the same author. Screen readers and keyboards skip
   * it.
   */
  isSecond?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * Opens the author's page, if there is one. In any case, the press does not reach the card behind.
 */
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
