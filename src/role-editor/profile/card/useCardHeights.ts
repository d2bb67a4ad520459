import { useCallback, useEffect, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { MIN_SAVED_HEIGHT, ROLE_PROFILE_CARD } from '../cardGeometry';

/** Paddings and gaps of the card, in points. `toggle` is the height of the "Show more" button. */
export const CARD_SPACING = { top: 20, side: 20, bottom: 16, footer: 12, toggle: 30 };
/** The space between the header and the first line of the body. */
const BODY_TOP_SPACING = 29;

/** Height of the card with the whole body, and with a shortened body. */
export interface CardHeights {
  full: number;
  collapsed: number;
}

/** Measured heights. 0 means that the part has not been measured yet. */
interface CardPartHeights {
  header: number;
  /** Missing if the role has no texts. `cut` is the height of the shortened body. */
  body?: { whole: number; cut: number };
  /** Missing if the card has no footer. */
  footer?: number;
}

interface MeasuredCard extends CardHeights {
  /** Whether the body is long enough to be shortened. */
  isBodyShortened: boolean;
}

/** Adds up the heights of all parts. Returns undefined until every part has been measured. */
function addUpPartHeights({ header, body, footer }: CardPartHeights): MeasuredCard | undefined {
  const isBodyMeasured = !body || (body.whole > 0 && body.cut > 0);
  if (header === 0 || !isBodyMeasured || footer === 0) return undefined;
  const { whole, cut } = body ?? { whole: 0, cut: 0 };
  const overflows = whole > cut + MIN_SAVED_HEIGHT;
  const toggleHeight = overflows ? CARD_SPACING.toggle : 0;
  const footerHeight = footer ? footer + CARD_SPACING.footer : 0;
  const otherHeight = CARD_SPACING.top + header + toggleHeight + footerHeight + CARD_SPACING.bottom;
  return {
    isBodyShortened: overflows,
    full: otherHeight + whole,
    collapsed: otherHeight + (overflows ? cut : whole),
  };
}

/** Returns how many lines of a shortened body fit on the screen. */
function countFittingLines(maxHeight: number, { header, footer }: CardPartHeights): number {
  const { top, bottom, footer: gap, toggle } = CARD_SPACING;
  const usedHeight =
    top + header + BODY_TOP_SPACING + toggle + (footer ? footer + gap : 0) + bottom;
  const { bodyLineHeight, collapsedBodyMaxLines } = ROLE_PROFILE_CARD;
  const fittingLineCount = Math.floor((maxHeight - usedHeight) / bodyLineHeight);
  return Math.min(collapsedBodyMaxLines, Math.max(1, fittingLineCount));
}

type CardPartName = 'header' | 'whole' | 'cut' | 'footer';

const UNMEASURED_HEIGHTS: Record<CardPartName, number> = { header: 0, whole: 0, cut: 0, footer: 0 };

interface CardHeightsInput {
  /** A string that changes with the body's texts. Empty if the role has no texts. */
  signature: string;
  hasFooter: boolean;
  maxHeight?: number;
  onHeightChange?: (heights: CardHeights) => void;
}

/** Measures the parts of the card, and reports its heights whenever they change. */
export function useCardHeights({
  signature,
  hasFooter,
  maxHeight = Infinity,
  onHeightChange,
}: CardHeightsInput) {
  const [measured, setMeasured] = useState({ ...UNMEASURED_HEIGHTS, signature });
  const { header, footer } = measured;
  // After the texts have changed, the old heights of the body are invalid.
  const { whole, cut } = measured.signature === signature ? measured : UNMEASURED_HEIGHTS;

  const measure = useCallback(
    (part: CardPartName, { nativeEvent }: LayoutChangeEvent) => {
      const height = Math.ceil(nativeEvent.layout.height);
      if (height <= 0) return;
      setMeasured((before) => {
        const isOfBody = part === 'whole' || part === 'cut';
        if (isOfBody && before.signature !== signature) {
          return { ...before, whole: 0, cut: 0, signature, [part]: height };
        }
        return before[part] === height ? before : { ...before, [part]: height };
      });
    },
    [signature],
  );

  const parts = {
    header,
    body: signature ? { whole, cut } : undefined,
    footer: hasFooter ? footer : undefined,
  };
  const card = addUpPartHeights(parts);
  const full = card?.full;
  const collapsed = card?.collapsed;
  useEffect(() => {
    if (full !== undefined && collapsed !== undefined) onHeightChange?.({ full, collapsed });
  }, [full, collapsed, onHeightChange]);

  return {
    measure,
    overflows: card?.isBodyShortened ?? false,
    /** Whether the card is too tall for the screen even with a shortened body. */
    isCramped: collapsed !== undefined && collapsed > maxHeight,
    lines: countFittingLines(maxHeight, parts),
  };
}
