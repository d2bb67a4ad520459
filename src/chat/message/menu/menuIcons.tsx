/*
 * Builds the glyphs of the message menu as small SVG components that take nothing but a colour.
 * All but the quotation marks come from one factory, which wraps a single stroked path in an
 * `Icon`. The quotation marks are a filled shape and are therefore written out separately.
 */
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

interface MenuIconProps {
  color: string;
}

const STROKE_PROPS = { strokeWidth: 1.7, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Call this at module level only: each call returns a new component type, so a call during
 * rendering would remount the icon every time. The size is also passed as `view`, so path
 * coordinates must lie within `width` and `height`, with room left for half the stroke width at
 * the edges.
 */
const createMenuIcon = (width: number, height: number, lines: string) =>
  function MenuGlyph({ color }: MenuIconProps) {
    return (
      <Icon width={width} height={height} view={[width, height]}>
        <Path d={lines} stroke={color} {...STROKE_PROPS} />
      </Icon>
    );
  };

export const EditMessageMenuIcon = createMenuIcon(
  18,
  18,
  'M11.9 3.2l2.9 2.9M2.2 15.8l.9-3.9 9.3-9.3a1.9 1.9 0 0 1 2.7 0l.3.3a1.9 1.9 0 0 1 0 2.7l-9.3 9.3z',
);

export const RecallMessageMenuIcon = createMenuIcon(
  18,
  18,
  'M5.8 2.6L2.2 6.2l3.6 3.6M2.6 6.2h8a4.5 4.5 0 0 1 0 9H5.5',
);

export const DeleteMessageMenuIcon = createMenuIcon(
  17,
  19,
  'M1.5 4.5h14M5.8 4.3V3a1.7 1.7 0 0 1 1.7-1.7h2A1.7 1.7 0 0 1 11.2 3v1.3M3 4.8l.7 10.8a2.2 2.2 0 0 0 2.2 2h5.2a2.2 2.2 0 0 0 2.2-2L14 4.8M6.3 8.3v5.2M8.5 8.3v5.2M10.7 8.3v5.2',
);

export const RegenerateMessageMenuIcon = createMenuIcon(
  18,
  18,
  'M15.8 9.5a6.8 6.8 0 1 1-2-5.3l1.9 1.9M15.9 2.2v4h-4',
);

export const TranslateMessageMenuIcon = createMenuIcon(
  27,
  19,
  'M11 12.8H7.6L4.4 15.3v-2.5H4a2.5 2.5 0 0 1-2.5-2.5V4A2.5 2.5 0 0 1 4 1.5h9A2.5 2.5 0 0 1 15.5 4M6 9.6 8.5 4.2 11 9.6M6.9 7.9h3.2M14.5 7h8.5a2.5 2.5 0 0 1 2.5 2.5v4A2.5 2.5 0 0 1 23 16h-.6v2l-2.8-2h-5.1a2.5 2.5 0 0 1-2.5-2.5v-4A2.5 2.5 0 0 1 14.5 7zM16 11.5h5.5',
);

export const CopyMessageMenuIcon = createMenuIcon(
  17,
  21,
  'M5 4.5V3.4a2 2 0 0 1 2-2h6.5a2 2 0 0 1 2 2v9.2a2 2 0 0 1-2 2h-1M3.5 6.5h4.8l3.7 3.7v7.3a2 2 0 0 1-2 2H3.5a2 2 0 0 1-2-2v-9a2 2 0 0 1 2-2zM8 6.8v3.7h3.7',
);

export const ToVoiceMessageMenuIcon = createMenuIcon(
  18,
  18,
  'M1.5 7.5v3M4.5 5v8M7.5 1.5v15M10.5 4v10M13.5 6v6M16.5 7.5v3',
);

/**
 * The three `h.01` segments at the end have almost no length. The round line caps turn them into
 * dots about 1.7 units wide, so they would practically vanish with flat caps.
 */
export const TranscriptMenuIcon = createMenuIcon(
  19,
  19,
  'M9.5 2.3c4.4 0 7.9 2.9 7.9 6.6s-3.5 6.6-7.9 6.6c-.9 0-1.8-.1-2.6-.4l-3.7 1.6.7-3.4C2.5 12.2 1.6 10.6 1.6 8.9c0-3.7 3.5-6.6 7.9-6.6zM6.2 8.9h.01M9.5 8.9h.01M12.8 8.9h.01',
);

export const FavoriteMenuIcon = createMenuIcon(
  21,
  21,
  'M10.5 2.3l2.5 5.1 5.6.8-4.1 4 1 5.6-5-2.7-5 2.7 1-5.6-4.1-4 5.6-.8z',
);

/** The SVG path of one quotation mark, relative to the lower end of the mark. */
const QUOTATION_MARK_PATH =
  'a4 4 0 0 1-3.9-4.2c0-4.1 2.3-7 5.8-8.3l.9 1.7c-1.8.9-2.9 2-3.2 3.4a3.8 3.8 0 0 1 .6-.1 3.7 3.7 0 0 1 3.7 3.7 3.8 3.8 0 0 1-3.9 3.8z';

/**
 * The mark's path has only relative commands and no starting point, so the same string is drawn
 * twice, each time after an `M` that sets its lower end. The second mark is the first one moved
 * right by 14.8 - 4.3 = 10.5.
 */
export const QuoteMessageMenuIcon = ({ color }: MenuIconProps) => (
  <Icon width={19} height={14} view={[19, 14]}>
    <Path d={`M4.3 13.2${QUOTATION_MARK_PATH}M14.8 13.2${QUOTATION_MARK_PATH}`} fill={color} />
  </Icon>
);
