import { useCallback, useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { BodyBlock } from './BodyBlock';
import { BodyToggle } from './BodyToggle';
import { CardHeader } from './CardHeader';
import { GlassBox } from './GlassBox';
import { MeasuringCopies } from './MeasuringCopies';
import { buildSections, cutText, getSignature } from './profileTexts';
import { ScrollingPart } from './ScrollingPart';
import { CARD_SPACE, useCardHeights, type CardHeights } from './useCardHeights';

export interface RoleProfileCardProps {
  profile: RoleProfileData;
  /** If absent, the card fills its parent. */
  height?: number;
  /**
   * The space that the parent has for the card. The shortened text gets fewer lines if there is
   * little.
   */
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
  const signature = getSignature(sections);
  const hasFooter = !!footer;
  const heights = useCardHeights({ signature, hasFooter, maxHeight, onHeightChange });
  const { measure, overflows, isCramped, lines } = heights;

  const [laidOut, setLaidOut] = useState({ signature, lines: [] as string[] });
  const cutBody = laidOut.signature === signature ? cutText(laidOut.lines, lines) : '';
  const onLines = useCallback(
    (next: string[]) =>
      setLaidOut((before) =>
        before.signature === signature && before.lines.join('\n') === next.join('\n')
          ? before
          : { signature, lines: next },
      ),
    [signature],
  );

  const [ownExpanded, setOwnExpanded] = useState(false);
  const isExpanded = expanded ?? ownExpanded;
  const changeExpanded = (next: boolean) => {
    if (expanded === undefined) setOwnExpanded(next);
    onExpandedChange?.(next);
  };

  const renderBody = () => {
    if (!signature) return null;
    if (!overflows) return <BodyBlock sections={sections} />;
    if (expandable && isExpanded) {
      return (
        <ScrollingPart canScroll={bodyScrollEnabled}>
          <BodyBlock sections={sections} />
          <BodyToggle isExpanded onPress={() => changeExpanded(false)} />
        </ScrollingPart>
      );
    }
    return (
      <>
        <BodyBlock sections={sections} lines={lines} cut={cutBody} />
        <BodyToggle isExpanded={false} onPress={() => changeExpanded(true)} />
      </>
    );
  };

  const header = (
    <CardHeader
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
          paddingTop: CARD_SPACE.top,
          paddingHorizontal: CARD_SPACE.side,
          paddingBottom: CARD_SPACE.bottom,
        },
      ]}
    >
      {isCramped ? (
        // The footer stays outside the scroll view, so that it is always visible.
        <ScrollingPart>
          {header}
          {signature ? <BodyBlock sections={sections} /> : null}
        </ScrollingPart>
      ) : (
        <>
          {header}
          {renderBody()}
        </>
      )}
      {signature ? (
        <MeasuringCopies
          key={signature}
          sections={sections}
          signature={signature}
          lines={lines}
          cut={cutBody}
          onMeasure={measure}
          onLines={onLines}
        />
      ) : null}
      {footer ? (
        <View
          onLayout={(event) => measure('footer', event)}
          style={{ marginTop: CARD_SPACE.footer }}
        >
          {footer}
        </View>
      ) : null}
    </GlassBox>
  );
}
