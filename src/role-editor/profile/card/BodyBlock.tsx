import type { ComponentProps } from 'react';
import { View, type ViewProps } from 'react-native';
import { BodyText } from './BodyText';

type BodyBlockProps = ComponentProps<typeof BodyText> & Pick<ViewProps, 'onLayout'>;

/** The role's texts, below a line that separates them from the short facts. */
export const BodyBlock = ({ onLayout, ...text }: BodyBlockProps) => (
  <View onLayout={onLayout} className="pt-4">
    <View className="mb-3 h-px bg-text/10" />
    <BodyText {...text} />
  </View>
);
