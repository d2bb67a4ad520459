import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import { SectionHead } from './SectionHead';

interface CollapsibleTestSectionProps {
  title: string;
  summary: string;
  isOpenAtStart?: boolean;
  /** Takes the place of the plus or minus. */
  getMark?: (isOpen: boolean) => ReactNode;
  children: ReactNode;
}

/** A card whose head shows the rest of it, and hides it again. */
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
