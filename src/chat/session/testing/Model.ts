/** What became of one message, as the users of the devices know it. */
interface Fate {
  id: string;
  /** What it may say in the end. The last of each device's edits, when several edited it. */
  words: Map<string, string>;
  /** All that it ever said. */
  said: string[];
  /** "maybe": the server's answer was lost, so that nobody knows. */
  isRecalled: boolean | 'maybe';
  isCleared: boolean;
  deletedOn: Set<string>;
}

export interface Shown {
  id: string;
  words: string;
}

export const TAKEN_BACK = '(taken back)';

/** What has to be there after all that was done on the devices. */
export class Model {
  private readonly fates = new Map<string, Fate>();

  /** A picture says nothing until it is understood. */
  write(id: string, words: string, said = [words]): void {
    this.fates.set(id, {
      id,
      words: new Map([['', words]]),
      said,
      isRecalled: false,
      isCleared: false,
      deletedOn: new Set(),
    });
  }

  edit(id: string, device: string, words: string): void {
    const fate = this.fates.get(id);
    fate?.words.delete('');
    fate?.words.set(device, words);
    fate?.said.push(words);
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

  /** What is wrong with the list that a device shows, in words. */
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

  /** What the device has taken back of its own edits, before it reads the server again. */
  findUndone(device: string, stored: Shown[]): string[] {
    return stored.flatMap(({ id, words }) => {
      const fate = this.fates.get(id);
      const own = fate?.words.get(device);
      const isOnlyOne = fate?.words.size === 1 && !fate.isRecalled && !fate.deletedOn.size;
      return own && isOnlyOne && own !== words ? [`${device}: ${own} says "${words}" again`] : [];
    });
  }

  /** Only a message that one device has deleted may say something else on the other one. */
  isShared = (id: string): boolean => this.fates.get(id)?.deletedOn.size === 0;
}

function isRight({ words, said, isRecalled, deletedOn }: Fate, shown: string): boolean {
  // What the one device did before it deleted the message may not have reached the other.
  if (deletedOn.size) return [...said, TAKEN_BACK].includes(shown);
  if (isRecalled === true) return shown === TAKEN_BACK;
  return [...words.values()].includes(shown) || (isRecalled === 'maybe' && shown === TAKEN_BACK);
}
