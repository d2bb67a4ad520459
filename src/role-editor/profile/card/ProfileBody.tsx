import type { ComponentProps } from 'react';
import { View, type ViewProps } from 'react-native';
import { ProfileBodyText } from './ProfileBodyText';

type ProfileBodyProps = ComponentProps<typeof ProfileBodyText> & Pick<ViewProps, 'onLayout'>;

/** The texts of a role's profile, such as the introduction, below a divider. */
export const ProfileBody = ({ onLayout, ...text }: ProfileBodyProps) => (
  <View onLayout={onLayout} className="pt-4">
    <View className="mb-3 h-px bg-text/10" />
    <ProfileBodyText {...text} />
  </View>
);
