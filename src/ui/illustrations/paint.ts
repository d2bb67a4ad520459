/** Colours of the drawings for the light and the dark scheme. Lists go from light to dark. */
const ILLUSTRATION_COLORS = {
  light: {
    ground: ['#FFE8EF', '#FFD3E1'],
    pink: ['#FFB5CE', '#FF9CBE', '#F97FA8'],
    white: ['#FFFFFF', '#FFEDF2'],
    gold: ['#FFE08A', '#FDCC5B', '#F3AE3D'],
    wood: ['#FFF3EA', '#FAD2BC', '#E9AE92'],
    sky: ['#CDEBFB', '#9AD4F3'],
    ink: '#A2405F',
    shade: '#EE9DB7',
  },
  dark: {
    ground: ['#35282D', '#45323A'],
    pink: ['#F0A3BD', '#E98BAE', '#C9658B'],
    white: ['#FFF5F8', '#E9BFCE'],
    gold: ['#F9DA86', '#EDBD52', '#CF9132'],
    wood: ['#F3E0D6', '#D9B4A2', '#B58A76'],
    sky: ['#A9CFE2', '#6FAECD'],
    ink: '#8E3553',
    shade: '#1C1417',
  },
} as const;

type IllustrationColors = (typeof ILLUSTRATION_COLORS)[keyof typeof ILLUSTRATION_COLORS];

type GradientStops = readonly [from: string, to: string];

const getGradientColors = ({ ground, pink, white, gold, wood, sky }: IllustrationColors) =>
  ({
    groundFill: ground,
    whiteFill: white,
    pinkFill: [pink[0], pink[1]],
    deepPinkFill: [pink[1], pink[2]],
    goldFill: [gold[0], gold[1]],
    deepGoldFill: [gold[1], gold[2]],
    woodFill: [wood[1], wood[2]],
    skyFill: sky,
  }) satisfies Record<string, GradientStops>;

type FillName = keyof ReturnType<typeof getGradientColors>;

export type IllustrationColorsAndGradients = IllustrationColors & Record<FillName, string>;

/**
 * Returns the colours for a drawing, and the gradients that the drawing has to define. `id` must be
 * unique in the document.
 */
export function createIllustrationColorsAndGradients(
  scheme: keyof typeof ILLUSTRATION_COLORS,
  id: string,
) {
  const colors = ILLUSTRATION_COLORS[scheme];
  const gradients = Object.entries<GradientStops>(getGradientColors(colors)).map(
    ([name, stops]) => ({
      id: `${id}${name}`,
      name,
      stops,
    }),
  );
  const fills = Object.fromEntries(gradients.map((it) => [it.name, `url(#${it.id})`]));
  return { gradients, paint: { ...colors, ...fills } as IllustrationColorsAndGradients };
}
