import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

interface AuthorLinkProps {
  name: string;
  onPress?: () => void;
  /**
   * Whether another element next to this link already opens the same author's page. Screen readers
   * and keyboards then skip this link.
   */
  isRedundant?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * Opens the author's page when pressed, if the author has a page. The press never reaches the card
 * behind the link.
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
