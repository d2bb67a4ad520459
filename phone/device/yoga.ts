import type { MeasureFunction, Node, Yoga as Engine } from 'yoga-layout/load';
import type { NativeValue } from './NativeValue';

export type { Node };

type Style = Record<string, NativeValue>;

const LENGTH_PROPERTIES = [
  'width',
  'height',
  'minWidth',
  'minHeight',
  'maxWidth',
  'maxHeight',
  'flexBasis',
];
const ENUM_PROPERTIES = [
  'alignContent',
  'alignItems',
  'alignSelf',
  'flexDirection',
  'flexWrap',
  'justifyContent',
  'display',
  'overflow',
];
const YOGA_ENUM_NAMES: Record<string, string> = {
  alignContent: 'ALIGN',
  alignItems: 'ALIGN',
  alignSelf: 'ALIGN',
  flexDirection: 'FLEX_DIRECTION',
  flexWrap: 'WRAP',
  justifyContent: 'JUSTIFY',
  display: 'DISPLAY',
  overflow: 'OVERFLOW',
};
const YOGA_EDGES: Record<string, string> = {
  Left: 'LEFT',
  Top: 'TOP',
  Right: 'RIGHT',
  Bottom: 'BOTTOM',
  Start: 'START',
  End: 'END',
  Horizontal: 'HORIZONTAL',
  Vertical: 'VERTICAL',
  '': 'ALL',
  InlineStart: 'START',
  InlineEnd: 'END',
  Inline: 'HORIZONTAL',
  Block: 'VERTICAL',
};
const capitalize = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

export function createLayoutNodeFactory(yogaEngine: Engine) {
  const config = yogaEngine.Config.create();
  config.setPointScaleFactor(3);
  // Enable old bugs of the layout engine, because React Native relies on them.
  config.setErrata(yogaEngine.ERRATA_ALL);
  const numbers = yogaEngine as unknown as Record<string, number>;

  function box(
    style: Style,
    window?: { width: number; height: number },
    name = '',
  ): Node & { setMeasureFunc(measure: MeasureFunction): void } {
    const node = yogaEngine.Node.create(config) as NativeValue;
    for (const key of LENGTH_PROPERTIES)
      if (style[key] !== undefined) node[`set${capitalize(key)}`](style[key]);
    for (const key of ENUM_PROPERTIES) {
      if (typeof style[key] !== 'string') continue;
      const value =
        numbers[`${YOGA_ENUM_NAMES[key]}_${style[key].toUpperCase().replace(/-/g, '_')}`];
      if (value !== undefined) node[`set${capitalize(key)}`](value);
    }
    for (const [side, edge] of Object.entries(YOGA_EDGES)) {
      const at = numbers[`EDGE_${edge}`];
      if (style[`margin${side}`] !== undefined) node.setMargin(at, style[`margin${side}`]);
      if (style[`padding${side}`] !== undefined) node.setPadding(at, style[`padding${side}`]);
      if (style[`border${side}Width`] !== undefined)
        node.setBorder(at, style[`border${side}Width`]);
      const place = side === '' ? 'inset' : side.toLowerCase();
      if (style[place] !== undefined && side !== 'Horizontal' && side !== 'Vertical') {
        node.setPosition(at, style[place]);
      }
    }
    if (style.flex !== undefined) node.setFlex(style.flex);
    if (style.flexGrow !== undefined) node.setFlexGrow(style.flexGrow);
    if (style.flexShrink !== undefined) node.setFlexShrink(style.flexShrink);
    if (style.aspectRatio !== undefined)
      node.setAspectRatio(Number(style.aspectRatio) || undefined);
    if (style.gap !== undefined) node.setGap(numbers.GUTTER_ALL, style.gap);
    if (style.rowGap !== undefined) node.setGap(numbers.GUTTER_ROW, style.rowGap);
    if (style.columnGap !== undefined) node.setGap(numbers.GUTTER_COLUMN, style.columnGap);
    if (style.position === 'absolute') node.setPositionType(numbers.POSITION_TYPE_ABSOLUTE);
    if (window) {
      node.setPositionType(numbers.POSITION_TYPE_ABSOLUTE);
      node.setWidth(window.width);
      node.setHeight(window.height);
    }
    if (/ScrollView$/.test(name)) node.setOverflow(numbers.OVERFLOW_SCROLL);
    return node;
  }
  return { box };
}

export type LayoutNodeFactory = ReturnType<typeof createLayoutNodeFactory>;
