import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

interface AuthorLinkProps {
  name: string;
  onPress?: () => void;
  /**
   * Whether this is the second press target of the same author. Screen readers and keyboards skip
   * it.
   */
  isRedundant?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * Opens the author's page, if there is one. In any case, the press does not reach the card behind.
 */
export const AuthorLink = ({ name, onPress, isRedundant, className, children }: AuthorLinkProps) =>
  onPress ? (
    <Pressable
      role={isRedundant ? undefined : 'button'}
      accessible={!isRedundant}
      tabIndex={isRedundant ? -1 : undefined}
      accessibilityLabel={isRedundant ? undefined : name}
      className={className}
      onPress={onPress}
    >
      {children}
    </Pressable>
  ) : (
    <View className={className}>{children}</View>
  );
