import type { NativeValue } from '../device/NativeValue';
import type { SimulatedView, ViewFrame } from '../device/SimulatedView';
import { toCssColor } from './toCssColor';

const SVG_TAG_BY_NATIVE_VIEW: Record<string, string> = {
  RNSVGPath: 'path',
  RNSVGRect: 'rect',
  RNSVGCircle: 'circle',
  RNSVGEllipse: 'ellipse',
  RNSVGLine: 'line',
  RNSVGGroup: 'g',
  RNSVGDefs: 'defs',
  RNSVGClipPath: 'clipPath',
  RNSVGMask: 'mask',
  RNSVGUse: 'use',
  RNSVGLinearGradient: 'linearGradient',
  RNSVGRadialGradient: 'radialGradient',
};
const UNCHANGED_ATTRIBUTES = [
  'd',
  'x',
  'y',
  'cx',
  'cy',
  'r',
  'rx',
  'ry',
  'fx',
  'fy',
  'x1',
  'y1',
  'x2',
  'y2',
  'width',
  'height',
  'opacity',
];
const KEBAB_CASE_ATTRIBUTES = ['strokeWidth', 'fillOpacity', 'strokeOpacity', 'strokeDashoffset'];
const LINE_CAPS = ['butt', 'round', 'square'];
const LINE_JOINS = ['miter', 'round', 'bevel'];

export function renderSvg(svg: SimulatedView, { width, height }: ViewFrame): string {
  const paint = (value: NativeValue): string | undefined => {
    if (value === undefined) return undefined;
    if (typeof value === 'number') return toCssColor(value);
    if (value.type === 0) return toCssColor(value.payload);
    if (value.type === 1) return `url(#${svg.tag}-${value.brushRef})`;
    return toCssColor(svg.props.color ?? svg.props.tintColor) ?? '#000';
  };
  const draw = ({ name, props, children }: SimulatedView): string => {
    const shape = SVG_TAG_BY_NATIVE_VIEW[name];
    if (!shape) return children.map(draw).join('');
    const attributes: Record<string, unknown> = {};
    for (const key of UNCHANGED_ATTRIBUTES) attributes[key] = props[key];
    for (const key of KEBAB_CASE_ATTRIBUTES)
      attributes[key.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)] = props[key];
    const isPainted = !/Gradient|clipPath|mask|defs/.test(shape);
    const told: string[] = props.propList ?? [];
    for (const key of ['fill', 'stroke']) {
      if (isPainted && told.includes(key)) attributes[key] = paint(props[key]) ?? 'none';
    }
    if (props.strokeLinecap !== undefined)
      attributes['stroke-linecap'] = LINE_CAPS[props.strokeLinecap];
    if (props.strokeLinejoin !== undefined)
      attributes['stroke-linejoin'] = LINE_JOINS[props.strokeLinejoin];
    if (props.strokeDasharray) attributes['stroke-dasharray'] = props.strokeDasharray.join(' ');
    if (props.fillRule === 0) attributes['fill-rule'] = 'evenodd';
    if (props.matrix) attributes.transform = `matrix(${props.matrix.join(' ')})`;
    if (props.clipPath) attributes['clip-path'] = `url(#${svg.tag}-${props.clipPath})`;
    if (props.mask) attributes.mask = `url(#${svg.tag}-${props.mask})`;
    if (props.name) attributes.id = `${svg.tag}-${props.name}`;
    if (props.href) attributes.href = `#${svg.tag}-${props.href}`;
    let inner = children.map(draw).join('');
    if (props.gradient) {
      attributes.gradientUnits = props.gradientUnits === 1 ? 'userSpaceOnUse' : 'objectBoundingBox';
      if (props.gradientTransform)
        attributes.gradientTransform = `matrix(${props.gradientTransform.join(' ')})`;
      for (let at = 0; at < props.gradient.length; at += 2) {
        inner += `<stop offset="${props.gradient[at]}" stop-color="${toCssColor(props.gradient[at + 1])}"/>`;
      }
    }
    const written = Object.entries(attributes)
      .filter(([, value]) => value !== undefined)
      .map(([key, value]) => `${key}="${value}"`);
    return `<${shape} ${written.join(' ')}>${inner}</${shape}>`;
  };
  const { minX = 0, minY = 0, vbWidth, vbHeight, align = 'xMidYMid', meetOrSlice = 0 } = svg.props;
  const fit =
    meetOrSlice === 2 || align === 'none'
      ? 'none'
      : `${align} ${meetOrSlice === 1 ? 'slice' : 'meet'}`;
  const box = vbWidth
    ? `viewBox="${minX} ${minY} ${vbWidth} ${vbHeight}" preserveAspectRatio="${fit}"`
    : '';
  return `<svg width="${width}" height="${height}" ${box} style="position:absolute;left:0;top:0;overflow:visible">${svg.children.map(draw).join('')}</svg>`;
}
