/** The expected state of one message. */
interface ExpectedMessage {
  id: string;
  /**
   * The texts that it may have in the end. If several devices have edited it, the last edit of
   * each.
   */
  words: Map<string, string>;
  /** All texts that it has had. */
  formerTexts: string[];
  /** "maybe": the server's response was lost. */
  isRecalled: boolean | 'maybe';
  isCleared: boolean;
  deletedOn: Set<string>;
}

export interface Shown {
  id: string;
  words: string;
}

export const RECALLED_TEXT = '(taken back)';

/** Predicts what the devices have to show after everything that was done on them. */
export class ExpectedChat {
  private readonly fates = new Map<string, ExpectedMessage>();

  /** An image has no text until it is recognized. */
  write(id: string, words: string, said = [words]): void {
    this.fates.set(id, {
      id,
      words: new Map([['', words]]),
      formerTexts: said,
      isRecalled: false,
      isCleared: false,
      deletedOn: new Set(),
    });
  }

  edit(id: string, device: string, words: string): void {
    const fate = this.fates.get(id);
    fate?.words.delete('');
    fate?.words.set(device, words);
    fate?.formerTexts.push(words);
  }

  delete(id: string, device: string): void {
    this.fates.get(id)?.deletedOn.add(device);
  }

  recall(id: string, isSure: boolean): void {
    const fate = this.fates.get(id);
    if (fate && fate.isRecalled !== true) fate.isRecalled = isSure || 'maybe';
  }

  clear(): void {
    this.fates.forEach((fate) => {
      fate.isCleared = true;
    });
  }

  /** Describes what is wrong with the list that a device shows. */
  findFaults(device: string, shown: Shown[]): string[] {
    const ids = shown.map(({ id }) => id);
    const faults = ids.filter((id, i) => ids.indexOf(id) !== i).map((id) => `${id} is doubled`);
    for (const fate of this.fates.values()) {
      const row = shown.find(({ id }) => id === fate.id);
      const name = `${fate.id} (${[...fate.words.values()].join(' or ')})`;
      if (row && fate.isCleared) faults.push(`${name} is back after a clear`);
      else if (row && fate.deletedOn.has(device)) faults.push(`${name} is back from the dead`);
      else if (!row && !fate.isCleared && !fate.deletedOn.size) faults.push(`${name} is lost`);
      else if (row && !isRight(fate, row.words)) faults.push(`${name} says "${row.words}"`);
    }
    return faults.map((fault) => `${device}: ${fault}`);
  }

  /**
   * Describes which of its own edits the device has reverted, before it fetches the server's
   * messages again.
   */
  findRevertedEdits(device: string, stored: Shown[]): string[] {
    return stored.flatMap(({ id, words }) => {
      const fate = this.fates.get(id);
      const own = fate?.words.get(device);
      const isOnlyOne = fate?.words.size === 1 && !fate.isRecalled && !fate.deletedOn.size;
      return own && isOnlyOne && own !== words ? [`${device}: ${own} says "${words}" again`] : [];
    });
  }

  /**
   * Whether both devices have to show the same text. After one of them has deleted a message, they
   * may differ.
   */
  isShared = (id: string): boolean => this.fates.get(id)?.deletedOn.size === 0;
}

function isRight(
  { words, formerTexts, isRecalled, deletedOn }: ExpectedMessage,
  shown: string,
): boolean {
  // Edits from the device that has deleted the message may not have reached the other one.
  if (deletedOn.size) return [...formerTexts, RECALLED_TEXT].includes(shown);
  if (isRecalled === true) return shown === RECALLED_TEXT;
  return [...words.values()].includes(shown) || (isRecalled === 'maybe' && shown === RECALLED_TEXT);
}
