interface ExpectedMessage {
  id: string;
  /** The possible final texts of the message: the last edit from each device that has edited it. */
  words: Map<string, string>;
  /** All texts that the message has had. */
  formerTexts: string[];
  /**
   * "maybe": the response to the recall was lost, so the server may have recalled the message or
   * not.
   */
  isRecalled: boolean | 'maybe';
  isCleared: boolean;
  deletedOn: Set<string>;
}

export interface ShownMessage {
  id: string;
  words: string;
}

export const RECALLED_MESSAGE_PLACEHOLDER = '(taken back)';

/** Computes the messages that the devices must show after all actions of a test. */
export class ExpectedChat {
  private readonly expectedMessages = new Map<string, ExpectedMessage>();

  /**
   * Adds a message. `said` contains all texts that a device may have shown for this message. It is
   * empty for an image that has no description yet.
   */
  write(id: string, words: string, said = [words]): void {
    this.expectedMessages.set(id, {
      id,
      words: new Map([['', words]]),
      formerTexts: said,
      isRecalled: false,
      isCleared: false,
      deletedOn: new Set(),
    });
  }

  edit(id: string, device: string, words: string): void {
    const expected = this.expectedMessages.get(id);
    expected?.words.delete('');
    expected?.words.set(device, words);
    expected?.formerTexts.push(words);
  }

  delete(id: string, device: string): void {
    this.expectedMessages.get(id)?.deletedOn.add(device);
  }

  recall(id: string, isSure: boolean): void {
    const expected = this.expectedMessages.get(id);
    if (expected && expected.isRecalled !== true) expected.isRecalled = isSure || 'maybe';
  }

  clear(): void {
    this.expectedMessages.forEach((expected) => {
      expected.isCleared = true;
    });
  }

  /**
   * Compares the list that a device shows with the expected one. Returns a description of each
   * fault.
   */
  findFaults(device: string, shown: ShownMessage[]): string[] {
    const ids = shown.map(({ id }) => id);
    const faults = ids.filter((id, i) => ids.indexOf(id) !== i).map((id) => `${id} is doubled`);
    for (const expected of this.expectedMessages.values()) {
      const row = shown.find(({ id }) => id === expected.id);
      const name = `${expected.id} (${[...expected.words.values()].join(' or ')})`;
      if (row && expected.isCleared) faults.push(`${name} is back after a clear`);
      else if (row && expected.deletedOn.has(device)) faults.push(`${name} is back from the dead`);
      else if (!row && !expected.isCleared && !expected.deletedOn.size)
        faults.push(`${name} is lost`);
      else if (row && !isExpectedText(expected, row.words))
        faults.push(`${name} says "${row.words}"`);
    }
    return faults.map((fault) => `${device}: ${fault}`);
  }

  /**
   * Describes each edit that the device has lost. Call this before the device fetches the server's
   * messages again.
   */
  findRevertedEdits(device: string, stored: ShownMessage[]): string[] {
    return stored.flatMap(({ id, words }) => {
      const expected = this.expectedMessages.get(id);
      const own = expected?.words.get(device);
      const isOnlyOne =
        expected?.words.size === 1 && !expected.isRecalled && !expected.deletedOn.size;
      return own && isOnlyOne && own !== words ? [`${device}: ${own} says "${words}" again`] : [];
    });
  }

  /**
   * Whether both devices have to show the same text. If one of the devices has deleted the message,
   * the texts may differ.
   */
  isShared = (id: string): boolean => this.expectedMessages.get(id)?.deletedOn.size === 0;
}

function isExpectedText(
  { words, formerTexts, isRecalled, deletedOn }: ExpectedMessage,
  shown: string,
): boolean {
  // If one of the devices has deleted the message, the other one may show any earlier text, because
  // the last edit may not have reached it.
  if (deletedOn.size) return [...formerTexts, RECALLED_MESSAGE_PLACEHOLDER].includes(shown);
  if (isRecalled === true) return shown === RECALLED_MESSAGE_PLACEHOLDER;
  return (
    [...words.values()].includes(shown) ||
    (isRecalled === 'maybe' && shown === RECALLED_MESSAGE_PLACEHOLDER)
  );
}
