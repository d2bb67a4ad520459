import { useState } from 'react';
import { ExpandButton } from './ExpandButton';
import { ProfileBody } from './ProfileBody';
import type { ProfileSection } from './profileTexts';
import { ScrollableContent } from './ScrollableContent';

interface ExpandableTextsProps {
  sections: ProfileSection[];
  maxLines: number;
  shortenedText: string;
  /** Whether the texts can expand. If not, the button below them only calls `onExpandedChange`. */
  isExpandable: boolean;
  /** Whether the texts are expanded. If missing, this component remembers what the user chose. */
  isExpanded?: boolean;
  onExpandedChange?: (isExpanded: boolean) => void;
  /** Whether the expanded texts can be scrolled. */
  canScroll: boolean;
}

/** Long texts of a role, shortened until the user presses the button below them. */
export function ExpandableTexts({
  sections,
  maxLines,
  shortenedText,
  isExpandable,
  isExpanded,
  onExpandedChange,
  canScroll,
}: ExpandableTextsProps) {
  const [hasUserExpanded, setHasUserExpanded] = useState(false);
  const isWholeTextVisible = isExpandable && (isExpanded ?? hasUserExpanded);
  const toggle = () => {
    // Do not store the press while the texts cannot expand. Otherwise, they would expand as soon as
    // `isExpandable` becomes true.
    if (isExpandable) setHasUserExpanded(!isWholeTextVisible);
    onExpandedChange?.(!isWholeTextVisible);
  };

  if (isWholeTextVisible) {
    return (
      <ScrollableContent canScroll={canScroll}>
        <ProfileBody sections={sections} />
        <ExpandButton isExpanded onPress={toggle} />
      </ScrollableContent>
    );
  }
  return (
    <>
      <ProfileBody sections={sections} lines={maxLines} shortenedText={shortenedText} />
      <ExpandButton isExpanded={false} onPress={toggle} />
    </>
  );
}
