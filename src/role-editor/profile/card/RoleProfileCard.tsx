import { useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { ProfileBody } from './ProfileBody';
import { ExpandButton } from './ExpandButton';
import { ProfileCardHeader } from './ProfileCardHeader';
import { GlassBox } from './GlassBox';
import { InvisibleTextCopies } from './InvisibleTextCopies';
import { buildSections, createContentKey, shortenText } from './profileTexts';
import { ScrollableContent } from './ScrollableContent';
import { CARD_SPACING, useCardHeights, type CardHeights } from './useCardHeights';

export interface RoleProfileCardProps {
  profile: RoleProfileData;
  /** The height of the card in points. If missing, the card fills its parent. */
  height?: number;
  /** The available height for the card. If it is small, the shortened text has fewer lines. */
  maxHeight?: number;
  /** Whether the card may show the whole text. */
  expandable?: boolean;
  /**
   * Whether to show the whole text. Has no effect on short texts. If missing, the card itself
   * remembers whether the user has expanded it.
   */
  expanded?: boolean;
  onExpandedChange?: (isExpanded: boolean) => void;
  /** Whether an expanded text can be scrolled. */
  bodyScrollEnabled?: boolean;
  onHeightChange?: (heights: CardHeights) => void;
  onCreatorPress?: () => void;
  /** Shown below the texts, such as a button. */
  footer?: ReactNode;
}

/**
 * Returns the first lines of the body, once the body has been laid out. Returns an empty string
 * until then, or if all lines fit.
 */
function useShortenedText(contentKey: string, maxLines: number) {
  const [laidOut, setLaidOut] = useState({ contentKey, lines: [] as string[] });
  const isCurrent = laidOut.contentKey === contentKey;

  const handleLines = (lines: string[]) =>
    setLaidOut((old) => {
      const isSame = old.contentKey === contentKey && old.lines.join('\n') === lines.join('\n');
      return isSame ? old : { contentKey, lines };
    });
  return {
    shortenedText: isCurrent ? shortenText(laidOut.lines, maxLines) : '',
    handleLines,
  };
}

/** The card of a role's profile. Long texts are shortened until the user expands them. */
export default function RoleProfileCard({
  profile,
  height,
  maxHeight = Infinity,
  expandable = true,
  expanded,
  onExpandedChange,
  bodyScrollEnabled = true,
  onHeightChange,
  onCreatorPress,
  footer,
}: RoleProfileCardProps) {
  const { t } = useTranslation();
  const sections = useMemo(() => buildSections(profile, t), [profile, t]);
  const contentKey = createContentKey(sections);
  const hasFooter = !!footer;
  const heights = useCardHeights({ contentKey, hasFooter, maxHeight, onHeightChange });
  const { maxLines } = heights;
  const { shortenedText, handleLines } = useShortenedText(contentKey, maxLines);

  const [isExpandedByUser, setIsExpandedByUser] = useState(false);
  const isExpanded = expandable && (expanded ?? isExpandedByUser);
  const changeExpanded = (nextExpanded: boolean) => {
    if (expanded === undefined) setIsExpandedByUser(nextExpanded);
    onExpandedChange?.(nextExpanded);
  };

  const header = (
    <ProfileCardHeader
      profile={profile}
      onCreatorPress={onCreatorPress}
      onLayout={heights.measureHeader}
    />
  );
  const renderBody = () => {
    if (heights.layout === 'whole') return <ProfileBody sections={sections} />;
    if (isExpanded) {
      return (
        <ScrollableContent canScroll={bodyScrollEnabled}>
          <ProfileBody sections={sections} />
          <ExpandButton isExpanded onPress={() => changeExpanded(false)} />
        </ScrollableContent>
      );
    }
    return (
      <>
        <ProfileBody sections={sections} lines={maxLines} shortenedText={shortenedText} />
        <ExpandButton isExpanded={false} onPress={() => changeExpanded(true)} />
      </>
    );
  };

  return (
    <GlassBox
      radius={ROLE_PROFILE_CARD.radius}
      style={[
        height === undefined ? { flex: 1 } : { height },
        {
          paddingTop: CARD_SPACING.top,
          paddingHorizontal: CARD_SPACING.side,
          paddingBottom: CARD_SPACING.bottom,
        },
      ]}
    >
      {heights.layout === 'cramped' ? (
        <ScrollableContent>
          {header}
          {contentKey ? <ProfileBody sections={sections} /> : null}
        </ScrollableContent>
      ) : (
        <>
          {header}
          {contentKey ? renderBody() : null}
        </>
      )}
      {contentKey ? (
        <InvisibleTextCopies
          key={contentKey}
          sections={sections}
          contentKey={contentKey}
          lines={maxLines}
          shortenedText={shortenedText}
          onMeasure={heights.measureBody}
          onLines={handleLines}
        />
      ) : null}
      {/* The footer is outside the scroll views, so that it is always visible. */}
      {footer ? (
        <View onLayout={heights.measureFooter} style={{ marginTop: CARD_SPACING.footer }}>
          {footer}
        </View>
      ) : null}
    </GlassBox>
  );
}
