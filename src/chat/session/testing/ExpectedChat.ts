interface ExpectedMessage {
  id: string;
  /**
   * The text of each device's last edit, by device name. Before the first edit, only the original
   * text. The test accepts any of these texts.
   */
  words: Map<string, string>;
  /** All texts that the message has had, including the current text. */
  formerTexts: string[];
  /**
   * "maybe": the response to the recall was lost, so the server may have recalled the message or
   * not.
   */
  isRecalled: boolean | 'maybe';
  isCleared: boolean;
  deletedOn: Set<string>;
}

export interface MessageIdAndText {
  id: string;
  words: string;
}

export const RECALLED_MESSAGE_PLACEHOLDER = '(taken back)';

/** Computes the messages that the devices must show after all actions of a test. */
export class ExpectedChat {
  private readonly expectedMessages = new Map<string, ExpectedMessage>();

  /**
   * `said` also contains earlier texts, which a device may still show. For example, an image has
   * the text "" until the AI has described the image.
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
  findFaults(device: string, shown: MessageIdAndText[]): string[] {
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
   * Call this before the device fetches the server's messages, because the fetch could restore a
   * lost edit and hide the fault.
   */
  findRevertedEdits(device: string, stored: MessageIdAndText[]): string[] {
    return stored.flatMap(({ id, words }) => {
      const expected = this.expectedMessages.get(id);
      const own = expected?.words.get(device);
      const isOnlyOne =
        expected?.words.size === 1 && !expected.isRecalled && !expected.deletedOn.size;
      return own && isOnlyOne && own !== words ? [`${device}: ${own} says "${words}" again`] : [];
    });
  }

  /** Whether the message exists on all devices. All devices must then show the same text. */
  isShared = (id: string): boolean => this.expectedMessages.get(id)?.deletedOn.size === 0;
}

function isExpectedText(
  { words, formerTexts, isRecalled, deletedOn }: ExpectedMessage,
  shown: string,
): boolean {
  // If one device has deleted the message, the other device may never receive later edits. So
  // accept every earlier text.
  if (deletedOn.size) return [...formerTexts, RECALLED_MESSAGE_PLACEHOLDER].includes(shown);
  if (isRecalled === true) return shown === RECALLED_MESSAGE_PLACEHOLDER;
  return (
    [...words.values()].includes(shown) ||
    (isRecalled === 'maybe' && shown === RECALLED_MESSAGE_PLACEHOLDER)
  );
}
