import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const REPLY_DETAILS_PATH = '/v1/ai/chat/completions/details';

/**
 * The test reloads the page `wait` milliseconds after the user has sent a message (`press`), or
 * after the page has received the role's reply (`answer`).
 */
const RELOAD_TIMINGS: [since: 'press' | 'answer', wait: number][] = [
  ['press', 0],
  ['press', 300],
  ['answer', 0],
  ['answer', 40],
  ['answer', 120],
  ['answer', 400],
];

/**
 * Sets the text of the role's next reply. Use a different text each time, so that duplicates can be
 * found.
 */
async function setNextReply(words: string): Promise<void> {
  const completion = JSON.stringify([
    { type: 'text', content: words },
    { type: 'text', content: `${words}, and more` },
  ]);
  await world.clearFaults();
  await world.addFault({
    path: REPLY_DETAILS_PATH,
    times: 0,
    status: 200,
    body: { status: 'completed', completion },
  });
}

async function countBubbles(
  phone: SimulatedPhoneInBrowser,
  name: string,
  words: string,
): Promise<number> {
  const bubbles = await phone.readMessages(name);
  return bubbles.filter((text) => text.includes(words)).length;
}

test('messages and replies appear once, whenever the page is reloaded', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('olga@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);

  for (const [round, [since, delayMs]] of RELOAD_TIMINGS.entries()) {
    await setNextReply(`Answer ${round}`);
    const replyResponse = page.waitForResponse((response) =>
      response.url().includes(REPLY_DETAILS_PATH),
    );
    replyResponse.catch(() => undefined);
    await phone.sendMessage(`Question ${round}`);
    if (since === 'answer') await replyResponse;
    await page.waitForTimeout(delayMs);
    await page.reload();
    await phone.waitForText(`Answer ${round}, and more`);
    // The reload could make the app request the same reply twice. The second reply would appear
    // after the app's next check for missing replies, so wait for this check.
    await page.waitForTimeout(1000);
    assert.equal(await countBubbles(phone, 'Me', `Question ${round}`), 1, `${since} ${delayMs}`);
    assert.equal(await countBubbles(phone, 'Noa', `Answer ${round}`), 2, `${since} ${delayMs}`);
  }

  const other = await world.phone();
  await other.signIn('olga@example.com');
  await other.openChat('Noa');
  await other.waitForMoreMessages('Noa', 2 * RELOAD_TIMINGS.length);
  for (const round of RELOAD_TIMINGS.keys()) {
    // The list renders its rows in several steps, so wait for the row before counting.
    await other.waitForText(`Question ${round}`);
    assert.equal(await countBubbles(other, 'Me', `Question ${round}`), 1);
    assert.equal(await countBubbles(other, 'Noa', `Answer ${round}`), 2);
  }
});
