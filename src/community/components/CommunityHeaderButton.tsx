/*
 * Puts a rounded, shadowed frame around the shared chrome button, to which it passes the handler,
 * the label and the icon unchanged.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { RoleProfileChromeButton } from '@/ui/kit';

interface CommunityHeaderButtonProps {
  onPress: () => void;
  accessibilityLabel: string;
  children: ReactNode;
}

export const CommunityHeaderButton = (button: CommunityHeaderButtonProps) => (
  <View className="rounded-2xl" style={{ boxShadow: '0 4px 14px #0000001A' }}>
    <RoleProfileChromeButton blurIntensity={4} {...button} />
  </View>
);
