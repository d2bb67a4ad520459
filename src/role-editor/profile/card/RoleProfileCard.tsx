import { useCallback, useMemo, useState, type ReactNode } from 'react';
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
  expandable?: boolean;
  /** Set if the parent controls whether the card is expanded. */
  expanded?: boolean;
  onExpandedChange?: (isExpanded: boolean) => void;
  bodyScrollEnabled?: boolean;
  onHeightChange?: (heights: CardHeights) => void;
  onCreatorPress?: () => void;
  /** Shown below the texts, such as a button. */
  footer?: ReactNode;
}

/** The card of a role's profile. Long texts are shortened until the user expands them. */
export default function RoleProfileCard({
  profile,
  height,
  maxHeight,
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
  const signature = createContentKey(sections);
  const hasFooter = !!footer;
  const heights = useCardHeights({ signature, hasFooter, maxHeight, onHeightChange });
  const { measure, overflows, isCramped, lines } = heights;

  const [laidOutText, setLaidOutText] = useState({ signature, lines: [] as string[] });
  const shortenedText =
    laidOutText.signature === signature ? shortenText(laidOutText.lines, lines) : '';
  const onLines = useCallback(
    (next: string[]) =>
      setLaidOutText((before) =>
        before.signature === signature && before.lines.join('\n') === next.join('\n')
          ? before
          : { signature, lines: next },
      ),
    [signature],
  );

  const [uncontrolledExpanded, setUncontrolledExpanded] = useState(false);
  const isExpanded = expanded ?? uncontrolledExpanded;
  const changeExpanded = (next: boolean) => {
    if (expanded === undefined) setUncontrolledExpanded(next);
    onExpandedChange?.(next);
  };

  const renderBody = () => {
    if (!signature) return null;
    if (!overflows) return <ProfileBody sections={sections} />;
    if (expandable && isExpanded) {
      return (
        <ScrollableContent canScroll={bodyScrollEnabled}>
          <ProfileBody sections={sections} />
          <ExpandButton isExpanded onPress={() => changeExpanded(false)} />
        </ScrollableContent>
      );
    }
    return (
      <>
        <ProfileBody sections={sections} lines={lines} shortenedText={shortenedText} />
        <ExpandButton isExpanded={false} onPress={() => changeExpanded(true)} />
      </>
    );
  };

  const header = (
    <ProfileCardHeader
      profile={profile}
      onCreatorPress={onCreatorPress}
      onLayout={(event) => measure('header', event)}
    />
  );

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
      {isCramped ? (
        // The footer is outside the scroll view, so that it is always visible.
        <ScrollableContent>
          {header}
          {signature ? <ProfileBody sections={sections} /> : null}
        </ScrollableContent>
      ) : (
        <>
          {header}
          {renderBody()}
        </>
      )}
      {signature ? (
        <InvisibleTextCopies
          key={signature}
          sections={sections}
          signature={signature}
          lines={lines}
          shortenedText={shortenedText}
          onMeasure={measure}
          onLines={onLines}
        />
      ) : null}
      {footer ? (
        <View
          onLayout={(event) => measure('footer', event)}
          style={{ marginTop: CARD_SPACING.footer }}
        >
          {footer}
        </View>
      ) : null}
    </GlassBox>
  );
}
