import type { FriendSection } from './friendSections';

interface Heights {
  header: number;
  row: number;
}

/** Where everything in the list lies: for each section its header, its rows and an empty end. */
export function layOutSections(sections: readonly FriendSection[], { header, row }: Heights) {
  let offset = 0;
  const places = sections
    .flatMap(({ data }) => [header, ...data.map(() => row), 0])
    .map((length, index) => {
      const place = { length, offset, index };
      offset += length;
      return place;
    });
  return { places, height: offset };
}
