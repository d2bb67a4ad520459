import type { ComponentProps } from 'react';
import { View, type ViewProps } from 'react-native';
import { ProfileBodyText } from './ProfileBodyText';

type ProfileBodyProps = ComponentProps<typeof ProfileBodyText> & Pick<ViewProps, 'onLayout'>;

/** The role's texts, below a line that separates them from the short facts. */
export const ProfileBody = ({ onLayout, ...text }: ProfileBodyProps) => (
  <View onLayout={onLayout} className="pt-4">
    <View className="mb-3 h-px bg-text/10" />
    <ProfileBodyText {...text} />
  </View>
);
