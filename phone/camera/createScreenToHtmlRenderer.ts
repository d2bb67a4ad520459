import type { NativeValue } from '../device/NativeValue';
import type { SimulatedScreen } from '../device/screen';
import { applySystemFontScale, getTextRuns } from '../device/measureText';
import type { SimulatedView } from '../device/SimulatedView';
import { toCssColor } from './toCssColor';
import { renderSvg } from './renderSvg';

type NativeProps = Record<string, NativeValue>;
type CssProperties = Record<string, string | number | undefined>;

const toPixels = (value: unknown): string | undefined =>
  typeof value === 'number' ? `${value}px` : (value as string | undefined);
const escapeHtml = (text: string): string =>
  text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/'/g, '&#39;');
const toStyleAttribute = (css: CssProperties): string =>
  Object.entries(css)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}:${value}`)
    .join(';')
    .replace(/'/g, '"');

const SIDES = ['Top', 'Right', 'Bottom', 'Left'];
const CORNERS = ['TopLeft', 'TopRight', 'BottomRight', 'BottomLeft'];

const getBorderWidths = (props: NativeProps): number[] =>
  SIDES.map((side) => {
    const inline =
      side === 'Left'
        ? props.borderStartWidth
        : side === 'Right'
          ? props.borderEndWidth
          : undefined;
    return props[`border${side}Width`] ?? inline ?? props.borderWidth ?? 0;
  });

function toCssShadow({
  backgroundColor,
  boxShadow,
  shadowColor,
  shadowOpacity,
  shadowRadius = 3,
  shadowOffset,
  elevation,
}: NativeProps) {
  if (Array.isArray(boxShadow)) {
    return boxShadow
      .map(
        (one) =>
          `${one.inset ? 'inset ' : ''}${toPixels(one.offsetX)} ${toPixels(one.offsetY)} ${toPixels(one.blurRadius ?? 0)} ${toPixels(one.spreadDistance ?? 0)} ${toCssColor(one.color) ?? '#000'}`,
      )
      .join(',');
  }
  // Android draws a shadow only for views with a background.
  if (elevation && backgroundColor) return `0 ${elevation / 2}px ${elevation}px rgba(0,0,0,.25)`;
  if (!shadowOpacity) return undefined;
  const { width = 0, height = 0 } = shadowOffset ?? {};
  const color = toCssColor(Number(shadowColor ?? 0xff000000))!.replace(
    /[^,]+\)$/,
    (alpha) => `${Number.parseFloat(alpha) * shadowOpacity})`,
  );
  return `${width}px ${height}px ${shadowRadius}px ${color}`;
}

/**
 * Converts a view's transform to CSS. Skips `translateX` and `translateY` if they are numbers,
 * because the view's frame already includes them.
 */
function toCssTransform(transform: unknown): string | undefined {
  if (!Array.isArray(transform) || transform.length === 0) return undefined;
  if (typeof transform[0] === 'number') return `matrix3d(${transform.join()})`;
  const steps = transform
    .flatMap((step: object) => Object.entries(step))
    .filter(([name, value]) => !(/^translate[XY]$/.test(name) && typeof value === 'number'))
    .map(([name, value]) => {
      if (name === 'matrix') return `matrix3d(${value.join()})`;
      const isLength = /translate|perspective/.test(name);
      return `${name}(${[value]
        .flat()
        .map((one) => (isLength ? toPixels(one) : one))
        .join()})`;
    });
  return steps.join(' ') || undefined;
}

function toCssStyle(props: NativeProps): CssProperties {
  const borders = getBorderWidths(props);
  return {
    background: toCssColor(props.backgroundColor),
    opacity: props.opacity,
    // Add the elevation, because Android draws views with a higher elevation above others.
    'z-index': (props.zIndex ?? 0) + 1000 * (props.elevation ?? 0),
    overflow: props.overflow === 'hidden' ? 'hidden' : undefined,
    transform: toCssTransform(props.transform),
    'transform-origin': Array.isArray(props.transformOrigin)
      ? props.transformOrigin.map(toPixels).join(' ')
      : undefined,
    'border-radius': CORNERS.map((corner) =>
      toPixels(props[`border${corner}Radius`] ?? props.borderRadius ?? 0),
    ).join(' '),
    'border-style': borders.some(Boolean) ? (props.borderStyle ?? 'solid') : undefined,
    'border-width': borders.some(Boolean) ? borders.map(toPixels).join(' ') : undefined,
    'border-color': SIDES.map(
      (side) => toCssColor(props[`border${side}Color`] ?? props.borderColor) ?? '#000',
    ).join(' '),
    'box-shadow': toCssShadow(props),
  };
}

const toCssTextStyle = (props: NativeProps): CssProperties => ({
  color: toCssColor(props.color) ?? '#000',
  'font-size': toPixels(props.fontSize),
  'font-weight': props.fontWeight ?? 400,
  'font-style': props.fontStyle,
  'font-family': props.fontFamily ? `"${props.fontFamily}",Letters` : undefined,
  'line-height': toPixels(props.lineHeight),
  'letter-spacing': toPixels(props.letterSpacing),
  'text-decoration': props.textDecorationLine,
});

function toCssPadding(props: NativeProps): string {
  const side = (name: string, axis: string) =>
    toPixels(props[`padding${name}`] ?? props[`padding${axis}`] ?? props.padding ?? 0);
  return [
    side('Top', 'Vertical'),
    side('Right', 'Horizontal'),
    side('Bottom', 'Vertical'),
    side('Left', 'Horizontal'),
  ].join(' ');
}

const JUSTIFY_CONTENT_BY_TEXT_ALIGN: Record<string, string> = {
  center: 'center',
  right: 'flex-end',
};

function renderTextHtml(view: SimulatedView): string {
  const { numberOfLines, textAlign = 'left' } = view.props;
  const runs = getTextRuns(view);
  const lines = numberOfLines
    ? `display:-webkit-box;-webkit-box-orient:vertical;-webkit-line-clamp:${numberOfLines};overflow:hidden;`
    : '';
  const spans = runs.map(
    ({ text, style }) =>
      `<span style='${toStyleAttribute(toCssTextStyle(style))}'>${escapeHtml(text)}</span>`,
  );
  const longest = [...runs].sort((one, other) => other.text.length - one.text.length)[0];
  const baseStyle = toStyleAttribute({
    ...toCssTextStyle(longest?.style ?? {}),
    'text-decoration': undefined,
  });
  const placement = `text-align:${textAlign === 'auto' ? 'left' : textAlign};white-space:pre-wrap;overflow-wrap:anywhere`;
  return `<div style='padding:${toCssPadding(view.props)}'><div style='${lines}${baseStyle};${placement}'>${spans.join('')}</div></div>`;
}

function renderInputHtml({
  text,
  placeholder,
  placeholderTextColor,
  secureTextEntry,
  ...props
}: NativeProps): string {
  const style = toCssTextStyle(applySystemFontScale(props));
  if (!text) style.color = toCssColor(placeholderTextColor) ?? '#999';
  const displayedText = secureTextEntry
    ? '•'.repeat(String(text ?? '').length)
    : text || placeholder || '';
  const placement = props.multiline ? 'flex-start' : 'center';
  return `<div style='${toStyleAttribute({ ...style, height: '100%', padding: toCssPadding(props), 'box-sizing': 'border-box', display: 'flex', 'align-items': placement, 'justify-content': JUSTIFY_CONTENT_BY_TEXT_ALIGN[props.textAlign] ?? 'flex-start', 'white-space': 'pre-wrap' })}'>${escapeHtml(displayedText)}</div>`;
}

function renderGradientSvg(
  { colors = [], locations, startPoint, endPoint }: NativeProps,
  id: number,
): string {
  const [x1, y1] = startPoint ?? [0.5, 0];
  const [x2, y2] = endPoint ?? [0.5, 1];
  const stops = colors.map(
    (color: number, index: number) =>
      `<stop offset="${locations?.[index] ?? index / (colors.length - 1)}" stop-color="${toCssColor(color)}"/>`,
  );
  return `<svg width="100%" height="100%" style="position:absolute;left:0;top:0"><linearGradient id="g${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stops.join('')}</linearGradient><rect width="100%" height="100%" fill="url(#g${id})"/></svg>`;
}

/**
 * Returns a function that renders the simulated phone's screen as a web page. `findImageFile`
 * returns the path of an image that comes with the app.
 */
export function createScreenToHtmlRenderer(
  screen: SimulatedScreen,
  findImageFile: (uri: string) => string,
) {
  function drawImage(props: NativeProps): string {
    const sources = [props.source ?? props.src ?? []].flat();
    const uri = sources.at(-1)?.uri;
    if (!uri) return '';
    const fit =
      props.contentFit ??
      { stretch: 'fill', center: 'none' }[props.resizeMode as string] ??
      props.resizeMode ??
      'cover';
    const size = fit === 'fill' ? '100% 100%' : fit === 'none' ? 'auto' : fit;
    const tint = toCssColor(props.tintColor);
    const { left, right, top, bottom } = props.contentPosition ?? {};
    const from = (near: unknown, far: unknown) =>
      far === undefined ? (toPixels(near) ?? '50%') : `calc(100% - ${toPixels(far)})`;
    const background = `url("${findImageFile(uri)}") ${from(left, right)} ${from(top, bottom)}/${size} no-repeat`;
    const blur = props.blurRadius ? `filter:blur(${props.blurRadius}px);` : '';
    return `<div style='position:absolute;inset:0;border-radius:inherit;${blur}${tint ? `background:${tint};-webkit-mask:${background}` : `background:${background}`}'></div>`;
  }

  function draw(view: SimulatedView, parent = { x: 0, y: 0 }, borders = [0, 0, 0, 0]): string {
    const { name, props } = view;
    if (props.display === 'none') return '';
    const frame = screen.frameOf(view);
    const isText = /^RCT(Selectable)?Text$/.test(name);
    const isInput = /TextInput/.test(name);
    const isClipped = /ScrollView$/.test(name);
    const placement = {
      left: toPixels(frame.x - parent.x - borders[3]!),
      top: toPixels(frame.y - parent.y - borders[0]!),
      width: toPixels(frame.width),
      height: toPixels(frame.height),
    };
    let inner = '';
    if (isText) inner = renderTextHtml(view);
    else if (isInput) inner = renderInputHtml(props);
    else if (/^RNSVGSvgView/.test(name)) inner = renderSvg(view, frame);
    else {
      if (/Image/.test(name)) inner += drawImage(props);
      if (/LinearGradient/.test(name)) inner += renderGradientSvg(props, view.tag);
      if (/Switch$/.test(name))
        inner += `<div style="height:100%;border-radius:99px;background:${toCssColor((props.value ?? props.on) ? (props.onTintColor ?? props.trackTintColor ?? props.trackColorForTrue) : (props.tintColor ?? props.trackTintColor ?? props.trackColorForFalse)) ?? '#bbb'}"><div style="position:absolute;top:2px;${props.value || props.on ? 'right' : 'left'}:2px;width:27px;height:27px;border-radius:99px;background:#fff"></div></div>`;
      inner += screen.tree
        .shown(view)
        .map((child) => draw(child, frame, getBorderWidths(props)))
        .join('');
    }
    const css: CssProperties = {
      ...toCssStyle(props),
      ...placement,
    };
    if (isClipped || isInput) css.overflow = 'hidden';
    if (/Blur|Glass/.test(name)) {
      css['backdrop-filter'] = `blur(${(props.intensity ?? 50) / 5}px)`;
    }
    return `<div data-view="${name} ${view.tag}" style='${toStyleAttribute(css)}'>${inner}</div>`;
  }
  return (): string =>
    screen.tree
      .getWindows()
      .map((window) => `<div style="position:absolute;isolation:isolate">${draw(window)}</div>`)
      .join('\n');
}
