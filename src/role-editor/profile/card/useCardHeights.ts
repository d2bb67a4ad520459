import { useCallback, useEffect, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { LEAST_OVERFLOW, ROLE_PROFILE_CARD } from '../cardGeometry';

/** The space that the card keeps around and between its parts. */
export const CARD_SPACE = { top: 20, side: 20, bottom: 16, footer: 12, toggle: 30 };
/** Above the first line of the body. */
const BODY_TOP = 29;

/** How tall the card is with its body shown whole, and with it cut. */
export interface CardHeights {
  full: number;
  collapsed: number;
}

interface Parts {
  header: number;
  /** Of the body, if the role has any texts. */
  body?: { whole: number; cut: number };
  footer?: number;
}

/** Nothing before every part has been measured. */
function addUpHeights({ header, body, footer }: Parts) {
  const isMeasured =
    header > 0 &&
    (!body || (body.whole > 0 && body.cut > 0)) &&
    (footer === undefined || footer > 0);
  if (!isMeasured) return { overflows: false };
  const { whole, cut } = body ?? { whole: 0, cut: 0 };
  const overflows = whole > cut + LEAST_OVERFLOW;
  const rest =
    CARD_SPACE.top +
    header +
    (overflows ? CARD_SPACE.toggle : 0) +
    (footer ? footer + CARD_SPACE.footer : 0) +
    CARD_SPACE.bottom;
  return { overflows, full: rest + whole, collapsed: rest + (overflows ? cut : whole) };
}

/** How many lines a cut body shows: fewer where the screen is low. */
function countLines(maxHeight: number, { header, footer }: Parts): number {
  const { top, bottom, footer: gap, toggle } = CARD_SPACE;
  const taken = top + header + BODY_TOP + toggle + (footer ? footer + gap : 0) + bottom;
  const { bodyLineHeight, collapsedBodyMaxLines } = ROLE_PROFILE_CARD;
  const fitting = Math.floor((maxHeight - taken) / bodyLineHeight);
  return Math.min(collapsedBodyMaxLines, Math.max(1, fitting));
}

type Part = 'header' | 'whole' | 'cut' | 'footer';

const UNMEASURED: Record<Part, number> = { header: 0, whole: 0, cut: 0, footer: 0 };

interface CardContent {
  /** Of the body; empty without one. */
  signature: string;
  hasFooter: boolean;
  maxHeight?: number;
  onHeightChange?: (heights: CardHeights) => void;
}

/** Measures the parts of the card, and tells its host whenever their sum has changed. */
export function useCardHeights({
  signature,
  hasFooter,
  maxHeight = Infinity,
  onHeightChange,
}: CardContent) {
  const [measured, setMeasured] = useState({ ...UNMEASURED, signature });
  const { header, footer } = measured;
  // What was measured of another body says nothing about this one.
  const { whole, cut } = measured.signature === signature ? measured : UNMEASURED;

  const measure = useCallback(
    (part: Part, { nativeEvent }: LayoutChangeEvent) => {
      const height = Math.ceil(nativeEvent.layout.height);
      if (height <= 0) return;
      setMeasured((before) => {
        const isOfBody = part === 'whole' || part === 'cut';
        const isOutdated = isOfBody && before.signature !== signature;
        if (!isOutdated && before[part] === height) return before;
        return {
          ...before,
          ...(isOutdated && { whole: 0, cut: 0, signature }),
          [part]: height,
        };
      });
    },
    [signature],
  );

  const parts = {
    header,
    body: signature ? { whole, cut } : undefined,
    footer: hasFooter ? footer : undefined,
  };
  const { overflows, full, collapsed } = addUpHeights(parts);
  useEffect(() => {
    if (full !== undefined && collapsed !== undefined) onHeightChange?.({ full, collapsed });
  }, [full, collapsed, onHeightChange]);

  return {
    measure,
    overflows,
    /** Not even the cut body fits into the screen. */
    isCramped: collapsed !== undefined && collapsed > maxHeight,
    lines: countLines(maxHeight, parts),
  };
}
