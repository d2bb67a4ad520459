import { picture, type Picture } from '../picture';
import { embedSvg, gradients, heart, linearGradient, radialGradient, sparkle } from '../shapes';

/** Colours of the gift cards. They match the colours of the animation in which a gift opens. */
const lights = {
  pink: ['#FFD3E1', '#FF9CBE 62%', '#F2658F'],
  blue: ['#CFE9FF', '#86C5F8 62%', '#4A93DC'],
  gold: ['#FFEFC9', '#F6CE86 62%', '#D9983F'],
};

const gifts: { name: string; file?: string; light: keyof typeof lights }[] = [
  { name: 'heart', light: 'pink' },
  { name: 'chocolate', light: 'pink' },
  { name: 'car', light: 'pink' },
  { name: 'ring', file: 'diamond', light: 'blue' },
  { name: 'champagne', light: 'gold' },
  { name: 'crown', light: 'blue' },
  { name: 'bouquet', light: 'gold' },
  { name: 'property-certificate', light: 'pink' },
  { name: 'mooncake', light: 'gold' },
];

/** Draws a card whose lower edge is dark enough for a white caption. */
function drawCard(light: keyof typeof lights, drawing: string, y: number): string {
  return (
    linearGradient('ground', lights[light]) +
    radialGradient('shine', ['#fff 0% .85', '#fff 100% 0'], 'cx=".5" cy=".42" r=".66"') +
    '<rect width="212" height="125" fill="url(#ground)"/><rect width="212" height="125" fill="url(#shine)"/>' +
    sparkle(24, 37.3, 7.3, '#fff', 0.9) +
    sparkle(186, 67.8, 5.8, '#fff', 0.9) +
    '<g fill="#fff"><circle cx="178" cy="24" r="3" opacity=".7"/><circle cx="40" cy="74" r="2.4" opacity=".7"/></g>' +
    embedSvg(`gifts/${drawing}`, 59, y, 94)
  );
}

/**
 * Draws a gift on a round stand. The background is faint, so that it suits both the light and the
 * dark theme.
 */
const drawStand = (name: string): string =>
  gradients +
  linearGradient('ground', ['#FF9CBE 0% .22', '#FF9CBE 45% .2', '#FF9CBE 100% 0']) +
  '<rect width="392" height="300" fill="url(#ground)"/>' +
  '<g fill="#fff" opacity=".12"><circle cx="196" cy="150" r="126"/><circle cx="196" cy="150" r="97"/></g>' +
  '<path d="M74 252V262A122 20 0 0 0 318 262V252Z" fill="#F7A6C1"/>' +
  '<ellipse cx="196" cy="252" rx="122" ry="20" fill="#FFDCE7"/><ellipse cx="196" cy="251" rx="106" ry="15" fill="#FFCADB"/>' +
  embedSvg(`gifts/${name}`, 83, 44, 226) +
  heart(57, 110, 20, 'fill="#FF9CBE" opacity=".6"') +
  heart(339, 176, 26, 'fill="#FF9CBE" opacity=".5"') +
  heart(323, 74, 13, 'fill="#FF9CBE" opacity=".7"') +
  sparkle(47, 190, 10, '#FDCC5B') +
  sparkle(89, 60, 7, '#fff');

const drawGift = ({ name, file = name, light }: (typeof gifts)[number]): Picture[] => {
  const drawing = `gifts/${name}`;
  // The opening animation shows mooncakes at less than half the size of other gifts, so leave no
  // margin around their drawing.
  const openedSide = name === 'mooncake' ? 390 : 304;
  const margin = (390 - openedSide) / 2;
  const at = (kind: string) => `images/gifts/${file}-${kind}.png`;
  return [
    picture(at('list'), [182, 490 / 3], embedSvg(drawing, 17, 8, 148)),
    picture(at('detail'), [392, 300], drawStand(name)),
    picture(at('message'), [212, 125], drawCard(light, name, 3)),
    picture(at('open'), [390, 390], embedSvg(drawing, margin, margin, openedSide)),
    picture(at('cabinet'), [156, 140], embedSvg(drawing, 4, 0, 148)),
    picture(at('search'), [48, 48], embedSvg(drawing, -0.5, 0.5, 49)),
  ];
};

const envelope =
  '<rect x="1.5" y=".5" width="11" height="13" rx="2" fill="#E14949"/>' +
  '<path d="M1.5 2.5a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2v3q-5.5 4.2-11 0z" fill="#FA6A6A"/>' +
  '<circle cx="7" cy="7.2" r="2.3" fill="#FFCF33"/>';

export const giftPictures: Picture[] = [
  ...gifts.flatMap(drawGift),
  picture('images/gift-message.png', [212, 125], drawCard('pink', 'box-closed', 10)),
  picture('images/gift-message-opened.png', [212, 125], drawCard('pink', 'box-opened', 10)),
  picture('images/gifts/unopened-search.png', [48, 48], embedSvg('gifts/box-closed', -0.5, 0, 49)),
  picture('images/red-packet.png', [14, 14], envelope),
];
