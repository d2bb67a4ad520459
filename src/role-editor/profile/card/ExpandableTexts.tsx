import { ExpandButton } from './ExpandButton';
import { ProfileBody } from './ProfileBody';
import type { ProfileSection } from './profileTexts';
import { ScrollableContent } from './ScrollableContent';

interface ExpandableTextsProps {
  sections: ProfileSection[];
  maxLines: number;
  shortenedText: string;
  isExpanded: boolean;
  /** Whether the expanded texts can be scrolled. */
  canScroll: boolean;
  onToggle: () => void;
}

/** The long texts of a role, with a button that expands or shortens them. */
export function ExpandableTexts({
  sections,
  maxLines,
  shortenedText,
  isExpanded,
  canScroll,
  onToggle,
}: ExpandableTextsProps) {
  if (isExpanded) {
    return (
      <ScrollableContent canScroll={canScroll}>
        <ProfileBody sections={sections} />
        <ExpandButton isExpanded onPress={onToggle} />
      </ScrollableContent>
    );
  }
  return (
    <>
      <ProfileBody sections={sections} lines={maxLines} shortenedText={shortenedText} />
      <ExpandButton isExpanded={false} onPress={onToggle} />
    </>
  );
}
