import type { PrimitiveAtom } from 'jotai';
import { selectAtom } from 'jotai/utils';
import { useAtomValue } from '@/core/state';

/**
 * What a part of the composer needs to know of the text. It is drawn again only when that changes,
 * and not for each key. The function has to stay the same one.
 */
export const useTextFact = <Fact>(
  draft: PrimitiveAtom<string>,
  read: (text: string) => Fact,
): Fact => useAtomValue(selectAtom(draft, read));
