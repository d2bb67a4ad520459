import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import { SectionHead } from './SectionHead';

interface CollapsibleTestSectionProps {
  title: string;
  summary: string;
  isOpenAtStart?: boolean;
  /** Replaces the plus or minus sign. */
  getMark?: (isOpen: boolean) => ReactNode;
  children: ReactNode;
}

/** A card that can be collapsed. */
export function CollapsibleTestSection({
  isOpenAtStart = false,
  getMark,
  children,
  ...head
}: CollapsibleTestSectionProps) {
  const [isOpen, setIsOpen] = useState(isOpenAtStart);
  return (
    <View className="gap-3 rounded-[20px] bg-surface p-4">
      <SectionHead
        {...head}
        isOpen={isOpen}
        mark={getMark?.(isOpen)}
        onPress={() => setIsOpen(!isOpen)}
      />
      {isOpen ? children : null}
    </View>
  );
}
