/*
 * Shows a card whose header opens and closes its content, and keeps the open state itself.
 */
import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import { SectionHeader } from './SectionHeader';

interface CollapsibleTestSectionProps {
  title: string;
  summary: string;
  isInitiallyOpen?: boolean;
  /** Renders an icon in place of the plus or minus sign. */
  renderIndicator?: (isOpen: boolean) => ReactNode;
  /**
   * Unmounted while the section is closed, so state held inside the children is lost on closing.
   */
  children: ReactNode;
}

export function CollapsibleTestSection({
  isInitiallyOpen = false,
  renderIndicator,
  children,
  ...head
}: CollapsibleTestSectionProps) {
  // The prop counts for the first render; changing it later has no effect.
  const [isOpen, setIsOpen] = useState(isInitiallyOpen);
  return (
    <View className="gap-3 rounded-[20px] bg-surface p-4">
      <SectionHeader
        {...head}
        isOpen={isOpen}
        indicator={renderIndicator?.(isOpen)}
        onPress={() => setIsOpen(!isOpen)}
      />
      {isOpen ? children : null}
    </View>
  );
}
