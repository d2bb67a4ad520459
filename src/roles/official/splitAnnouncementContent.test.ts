import { splitAnnouncementContentParts } from './splitAnnouncementContent';

const http = 'http://a.b';

/**
 * Converts the parts to strings, and writes each link as label=URL, to keep the expected values
 * short.
 */
const show = (text: string): string[] =>
  splitAnnouncementContentParts(text).map((part) =>
    part.type === 'link' ? `${part.value}=${part.url}` : part.value,
  );

it.each([
  ['', []],
  [`See ${http}/x_(y).`, ['See ', `${http}/x_(y)=${http}/x_(y)`, '.']],
  [`(${http}/x)。`, ['(', `${http}/x=${http}/x`, ')。']],
  [`[here](${http}/x_(y)) now`, [`here=${http}/x_(y)`, ' now']],
  [`[here](${http}/x y)`, [`[here](${http}/x y)`]],
  ['[here](http://)', ['[here](http://)']],
  [
    `<a class="x" href="${http}/?a=1&amp;b=2">go <b>on</b></a>!`,
    [`go <b>on</b>=${http}/?a=1&b=2`, '!'],
  ],
  [`<A href='${http}'></A>`, [`${http}=${http}`]],
  ['<a href="javascript:alert(1)">go</a> on', ['go on']],
  [`<a href="${http}'>go</a>`, [`<a href="${http}'>go</a>`]],
  ['ftp://a.b', ['ftp://a.b']],
  [`${http}/1 ${http}/2`, [`${http}/1=${http}/1`, ' ', `${http}/2=${http}/2`]],
])('splits %j', (text, parts) => {
  expect(show(text)).toEqual(parts);
});
