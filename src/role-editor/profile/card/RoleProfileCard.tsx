import { useCallback, useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { BodyBlock } from './BodyBlock';
import { BodyToggle } from './BodyToggle';
import { CardHeader } from './CardHeader';
import { cutText } from './cutText';
import { GlassBox } from './GlassBox';
import { MeasuringCopies } from './MeasuringCopies';
import { buildSections, getSignature } from './profileTexts';
import { ScrollingPart } from './ScrollingPart';
import { CARD_SPACE, useCardHeights, type CardHeights } from './useCardHeights';

export interface RoleProfileCardProps {
  profile: RoleProfileData;
  /** Without it the card fills the place that its host gives it. */
  height?: number;
  /** What the host can give it at most; a cut body makes do with it. */
  maxHeight?: number;
  expandable?: boolean;
  /** For a host that keeps this itself. */
  expanded?: boolean;
  onExpandedChange?: (isExpanded: boolean) => void;
  bodyScrollEnabled?: boolean;
  onHeightChange?: (heights: CardHeights) => void;
  onCreatorPress?: () => void;
  /** Below the texts: a button, or a note. */
  footer?: ReactNode;
}

/** Who a role is. A long body is cut until it is asked for. */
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
  const change = (next: boolean) => {
    if (expanded === undefined) setOwnExpanded(next);
    onExpandedChange?.(next);
  };

  const body = () => {
    if (!signature) return null;
    if (!overflows) return <BodyBlock sections={sections} />;
    if (expandable && isExpanded) {
      return (
        <ScrollingPart canScroll={bodyScrollEnabled}>
          <BodyBlock sections={sections} />
          <BodyToggle isExpanded onPress={() => change(false)} />
        </ScrollingPart>
      );
    }
    return (
      <>
        <BodyBlock sections={sections} lines={lines} cut={cutBody} />
        <BodyToggle isExpanded={false} onPress={() => change(true)} />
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
        // What ends the card stays in view.
        <ScrollingPart>
          {header}
          {signature ? <BodyBlock sections={sections} /> : null}
        </ScrollingPart>
      ) : (
        <>
          {header}
          {body()}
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
