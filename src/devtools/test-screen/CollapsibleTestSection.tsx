import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import { SectionHead } from './SectionHead';

interface CollapsibleTestSectionProps {
  title: string;
  summary: string;
  isOpenAtStart?: boolean;
  children: ReactNode;
}

/** A card whose head shows the rest of it, and hides it again. */
export function CollapsibleTestSection({
  title,
  summary,
  isOpenAtStart = false,
  children,
}: CollapsibleTestSectionProps) {
  const [isOpen, setIsOpen] = useState(isOpenAtStart);
  return (
    <View className="gap-3 rounded-[20px] bg-surface p-4">
      <SectionHead
        title={title}
        summary={summary}
        isOpen={isOpen}
        onPress={() => setIsOpen(!isOpen)}
      />
      {isOpen ? children : null}
    </View>
  );
}
