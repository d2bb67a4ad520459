/*
 * Draws the red packet: its card in a chat, the closed and the open packet, the round seal and the
 * button for claiming. The closed and the open packet reuse one flap, which brings its own
 * gradient, shadow and gold edge. The open packet only moves that flap upwards, so a change to its
 * shape affects both states.
 */
import { picture } from '../picture';
import { gradients, heart, linearGradient, sparkle } from '../shapes';

/**
 * This is just the lower curve, so the gold line does not run along the top and the sides. The
 * same curve is written in the opposite direction in the flap's two paths and in the clip path of
 * the closed packet, so change them together. Its lowest point is halfway between 345 and the
 * control point at 455, which is y = 400.
 */
const flapEdge = 'M0 345Q148.5 455 297 345';
/**
 * The shadow is the same shape moved down by 7, so it shows as a soft band below the curve.
 */
const flap =
  linearGradient('flap', ['#F2565C', '#E23E4E']) +
  `<path d="M0 0H297V345Q148.5 455 0 345Z" fill="#A61F35" opacity=".16" transform="translate(0 7)"/>
  <path d="M0 0H297V345Q148.5 455 0 345Z" fill="url(#flap)"/>
  <path d="${flapEdge}" stroke="#FFC06A" stroke-width="2.5"/>`;

/**
 * The background of a red packet in a chat. The app draws an icon over the rings on the left and
 * text next to the icon, so the yellow dots are in the top right corner.
 */
const card =
  '<linearGradient id="card" x1="0" y1="0" x2="1" y2="1"><stop stop-color="#FFA04C"/><stop offset="1" stop-color="#F5604F"/></linearGradient>' +
  '<rect width="220" height="90" fill="url(#card)"/>' +
  '<g fill="#fff"><circle cx="33" cy="32" r="31" opacity=".16"/><circle cx="33" cy="32" r="44" opacity=".09"/>' +
  [138, 168, 198, 228].map((x) => `<circle cx="${x}" cy="104" r="34" opacity=".07"/>`).join('') +
  '</g><g fill="#FFD873" opacity=".9"><circle cx="196" cy="14" r="4"/><circle cx="207" cy="30" r="2.4"/><circle cx="180" cy="9" r="2"/><circle cx="203" cy="46" r="3"/></g>';

/**
 * The flap ends at y = 400 and its shadow at 407, and this drawing paints nothing below that,
 * although the picture is 435 high. The heart and the rings are white at 5 and 7 percent, which
 * makes them faint tints on the red.
 */
const closed =
  flap +
  heart(148.5, 250, 190, 'fill="#fff" opacity=".05"') +
  `<clipPath id="face"><path d="M0 0H297V345Q148.5 455 0 345Z"/></clipPath>
  <g fill="#fff" opacity=".07" clip-path="url(#face)"><circle cx="20" cy="40" r="70"/><circle cx="20" cy="40" r="44"/><circle cx="285" cy="210" r="62"/><circle cx="285" cy="210" r="38"/></g>` +
  sparkle(48, 214, 8, '#FFDF8E') +
  sparkle(252, 92, 6, '#FFDF8E') +
  sparkle(238, 262, 5, '#FFDF8E');

/**
 * The flap is moved up by 334, so what remains in view ends at 345 − 334 = 11 at the sides and 400
 * − 334 = 66 in the middle. It comes last so that its shadow falls on the paper.
 */
const open =
  linearGradient('sheet', ['#FFF6EA', '#FFFFFF']) +
  '<rect width="297" height="435" fill="url(#sheet)"/><g opacity=".5">' +
  heart(40, 190, 18, 'fill="#FFD0DF"') +
  heart(262, 172, 13, 'fill="#FFD0DF"') +
  heart(252, 300, 20, 'fill="#FFE3EB"') +
  '</g>' +
  sparkle(52, 268, 7, '#FDCC5B') +
  sparkle(246, 214, 6, '#FDCC5B') +
  `<g transform="translate(0 -334)">${flap}</g>`;

/**
 * The layers give the seal its depth. The deep gold disc ends at y = 99 and the lighter one at 96,
 * which leaves a rim of 3 at the bottom. The shadow reaches 56 + 47 = 103 and just fits the height
 * of 104. The darker heart sits 2.5 below the pink one for the same effect.
 */
const seal =
  gradients +
  `<circle cx="52" cy="56" r="47" fill="#8F1A2E" opacity=".3"/>
  <circle cx="52" cy="52" r="47" fill="url(#goldDeep)"/>
  <circle cx="52" cy="50" r="46" fill="url(#gold)"/>
  <circle cx="52" cy="50" r="37" stroke="#fff" stroke-opacity=".6" stroke-width="2.5"/>` +
  heart(52, 53.5, 42, 'fill="#CF7A1C" opacity=".55"') +
  heart(52, 51, 42, 'fill="url(#ball)"') +
  `<g stroke="#fff" stroke-linecap="round"><path d="M38 45Q38 39 44 37" stroke-width="3.6"/><path d="M17 32Q24 17 40 11" stroke-opacity=".85" stroke-width="4"/></g>`;

/**
 * The face is 47 high on a base of 50, so the last 3 points show `edge` as the button's thickness.
 * Both radii are half the height of their shape, which keeps the ends round. `shine` is the
 * opacity of the highlight, from 0 to 1.
 */
const drawButton = (colors: string[], edge: string, shine: number): string =>
  linearGradient('face', colors) +
  `<rect width="190" height="50" rx="25" fill="${edge}"/>
  <rect width="190" height="47" rx="23.5" fill="url(#face)"/>
  <path d="M24 6H166" stroke="#fff" stroke-opacity="${shine}" stroke-width="3" stroke-linecap="round"/>`;

/**
 * The closed and the open packet have the same size, and so do the two buttons, so switching
 * between states does not shift the layout.
 */
export const redPacketPictures = [
  picture('economy/red-packets/red-packet-bg.png', [220, 90], card),
  picture('economy/red-packets/red-packet-model-close.png', [297, 435], closed),
  picture('economy/red-packets/red-packet-model-open.png', [297, 435], open),
  picture('economy/red-packets/red-packet-btn.png', [104, 104], seal),
  picture(
    'economy/red-packets/red-packet-claim-btn.png',
    [190, 50],
    drawButton(['#FFF0B5', '#FDCC5B 55%', '#F6AF3F'], '#E08A2A', 0.7),
  ),
  picture(
    'economy/red-packets/red-packet-claim-btn-disabled.png',
    [190, 50],
    drawButton(['#FFF8E8', '#FCEBCB'], '#F0D8AE', 0.8),
  ),
];
