import assert from 'node:assert/strict';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { after, before, beforeEach, test } from 'node:test';
import { createPlaceholderSpeech } from '../backend/speech/createPlaceholderSpeech';
import { createWavFile } from '../backend/speech/wavFile';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

const SAMPLE_RATE = 16_000;
/** The audio samples of a spoken question, without the WAV header. */
const speechSamples = createPlaceholderSpeech('Hello, is that you?', 'f001').subarray(44);
const createSilence = (seconds: number) => Buffer.alloc(seconds * SAMPLE_RATE * 2);

const microphoneInputFolder = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-microphone-'));
const microphoneInputFile = path.join(microphoneInputFolder, 'microphone.wav');

/**
 * Sets the sound that the fake microphone plays in a loop. The sound starts from the beginning
 * whenever the microphone is opened.
 */
const setMicrophoneSound = (...parts: Buffer[]) =>
  fs.writeFileSync(microphoneInputFile, createWavFile(Buffer.concat(parts), SAMPLE_RATE));

/**
 * The pending speech recognitions, one for each recording. To finish a recognition, call its
 * function with the recognised words.
 */
let recognitions: ((words: string) => void)[] = [];

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open(
    {
      speechRecognition: () =>
        new Promise((setRecognizedWords) => recognitions.push(setRecognizedWords)),
    },
    [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-audio-capture=${microphoneInputFile}`,
    ],
  );
});
beforeEach(async () => {
  recognitions = [];
  setMicrophoneSound(createSilence(10));
  await world.clearFaults();
});
after(async () => {
  await world.close();
  fs.rmSync(microphoneInputFolder, { recursive: true });
});

/**
 * Fills `window.tracks` with the microphone tracks that the page opens, so that tests can check
 * whether the microphone is off. Runs in the page.
 */
function collectMicrophoneTracks(): void {
  const devices = navigator.mediaDevices;
  const open = devices.getUserMedia.bind(devices);
  const tracks: MediaStreamTrack[] = [];
  devices.getUserMedia = async (wish) => {
    const stream = await open(wish);
    tracks.push(...stream.getTracks());
    return stream;
  };
  Object.assign(window, { tracks });
}

/** Whether the microphone was opened and has been closed again. */
const isMicrophoneOff = ({ page }: SimulatedPhoneInBrowser): Promise<boolean> =>
  page.evaluate(() => {
    const { tracks } = window as unknown as { tracks: MediaStreamTrack[] };
    return tracks.length > 0 && tracks.every(({ readyState }) => readyState === 'ended');
  });

async function signInAndOpenChatMenu(address: string): Promise<SimulatedPhoneInBrowser> {
  const phone = await world.phone();
  await phone.context.addInitScript(collectMicrophoneTracks);
  await phone.signIn(address);
  await phone.openChat('Noa');
  await phone.press('More options');
  return phone;
}

const waitUntilCallConnects = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: 'Hang up' }).waitFor();

const findCallRecords = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: /^Voice call, / });

/**
 * Delays the role's first response, so that the call keeps ringing until the returned function is
 * called.
 */
async function keepCallRinging({ page }: SimulatedPhoneInBrowser): Promise<() => Promise<void>> {
  const firstWords = '**/v1/ai/chat/completions/async';
  let pickUp = () => {};
  const isReady = new Promise<void>((resolve) => (pickUp = resolve));
  await page.route(firstWords, async (route) => {
    await isReady;
    await route.continue().catch(() => undefined);
  });
  return async () => {
    pickUp();
    await page.unroute(firstWords);
  };
}

const parseSeconds = (text: string): number => {
  const [minutes, seconds] = text.match(/\d\d/g)!.map(Number);
  return minutes! * 60 + seconds!;
};

test('a role answers a question in a call and remembers the call', async () => {
  setMicrophoneSound(createSilence(3), speechSamples, createSilence(60));
  const phone = await signInAndOpenChatMenu('anna@example.com');
  const { page } = phone;
  await phone.press('Voice call');
  await phone.waitForText('Replying');
  const answer = page.waitForResponse(/ai-conversation\/sounds/);
  recognitions[0]!('What are you reading?');
  await answer;
  await phone.waitForText('Speak or tap to interrupt');

  const shownSeconds = parseSeconds(await page.getByRole('timer').innerText());
  const shownAt = Date.now();
  assert(!(await isMicrophoneOff(phone)));
  await phone.press('Hang up');
  await phone.waitForText('Call saved to memories');
  assert(await isMicrophoneOff(phone));
  const length = parseSeconds(await findCallRecords(phone).innerText());
  const maxSeconds = shownSeconds + 1 + (Date.now() - shownAt) / 1000;
  assert(
    length >= shownSeconds && length <= maxSeconds,
    `${length} s, after ${shownSeconds} s were shown`,
  );

  await page.goto(page.url().replace('/chat?', '/chat/memories?'));
  await phone.waitForText(/What are you reading\?/);
});

test('a call continues with purchased minutes after the free ones are used up', async () => {
  const phone = await signInAndOpenChatMenu('ben@example.com');
  const { page } = phone;
  const purchases: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/store/purchase')) purchases.push(request.postData() ?? '');
  });
  await phone.press('Voice call');
  await waitUntilCallConnects(phone);
  const days = 6 / (24 * 60);
  await fetch(`${world.url}/testing/clock`, { method: 'POST', body: JSON.stringify({ days }) });

  await phone.waitForText('Get more call time');
  await page.getByRole('radio', { name: /600/ }).click();
  await phone.press('OK');
  await phone.waitForText('Not enough Pirra');
  assert.deepEqual(purchases, []);
  await page.getByText('Not enough Pirra').waitFor({ state: 'detached' });
  await page.getByRole('radio', { name: /10/ }).click();
  await phone.press('OK');
  await phone.press('Buy');
  await waitUntilCallConnects(phone);
  await phone.press('Hang up');
  await findCallRecords(phone).nth(1).waitFor();
  assert.equal(await findCallRecords(phone).filter({ hasText: 'Call time' }).count(), 2);
  assert.equal(purchases.length, 1);
});

test('a cancelled call ends its session and closes the microphone', async () => {
  const phone = await signInAndOpenChatMenu('cleo@example.com');
  const { page } = phone;
  const start = page.waitForRequest(/ai-conversation\/start/);
  await world.addFault({ path: '/v1/ai-conversation/start', delay: 2000 });
  await phone.press('Voice call');
  const headers = Object.entries((await start).headers());
  const lateStop = page.waitForResponse(/ai-conversation\/stop/);
  await phone.press('Cancel');
  await phone.waitForText('Canceled');
  await lateStop;

  const pickUp = await keepCallRinging(phone);
  await phone.press('Voice call');
  await phone.waitForText('Waiting for them to answer...');
  const stop = page.waitForResponse(/ai-conversation\/stop/);
  await phone.press('Cancel');
  await stop;
  await pickUp();
  await findCallRecords(phone).nth(1).waitFor();
  assert.equal(await findCallRecords(phone).filter({ hasText: 'Canceled' }).count(), 2);

  const session = await fetch(`${world.url}/v1/ai-conversation/session`, {
    headers: headers.filter(([name]) => name.startsWith('x-')),
  });
  assert.equal(session.status, 200);
  assert.doesNotMatch(await session.text(), /sessionId/);
  assert(await isMicrophoneOff(phone));
});

test('a rejected call shows one error and returns to the chat; hanging up works without the server', async () => {
  const phone = await signInAndOpenChatMenu('dora@example.com');
  const { page } = phone;
  const toast = 'This character cannot be called.';
  await world.addFault({ path: '/v1/ai-conversation/start', status: 400, body: { toast } });
  await phone.press('Voice call');
  await phone.waitForText(toast);
  await phone.composer.waitFor();
  assert.equal(await page.getByText(toast).count(), 1);
  assert.equal(await findCallRecords(phone).count(), 0);

  await phone.press('Voice call');
  await waitUntilCallConnects(phone);
  await world.addFault({ path: '/v1/*', delay: 30_000, times: 0 });
  let hasAnswered = false;
  page.on('response', (response) => {
    if (response.url().includes('/v1/')) hasAnswered = true;
  });
  await phone.press('Hang up');
  await phone.waitForText(/^Call time/);
  assert(!hasAnswered);
});

test('a microphone that was muted while ringing stays muted', async () => {
  setMicrophoneSound(speechSamples, createSilence(1));
  const phone = await signInAndOpenChatMenu('elsa@example.com');
  const pickUp = await keepCallRinging(phone);
  await phone.press('Voice call');
  await phone.press('Mic on');
  await phone.page.getByRole('button', { name: 'Mic off' }).waitFor();
  const heartbeat = phone.page.waitForResponse(/ai-conversation\/heartbeat/);
  await pickUp();
  await waitUntilCallConnects(phone);
  await heartbeat;
  await phone.page.waitForResponse(/ai-conversation\/heartbeat/);
  assert.equal(recognitions.length, 0);

  await phone.press('Mic off');
  await phone.waitForText('Replying');
  assert.notEqual(recognitions.length, 0);
});

test('a role without a voice needs one before a call, and a call that a reload ends is recorded', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('finn@example.com');
  await phone.press('Add a contact');
  await page.getByRole('menuitem', { name: 'Create a character' }).click();
  await phone.press('Personal');
  await page.getByRole('radio', { name: 'Female' }).click();
  for (const name of ['Nickname', 'Creator', 'Greeting', 'Character Settings']) {
    await page.getByRole('textbox', { name, exact: true }).fill('Juno');
  }
  await phone.press('Save');
  await phone.waitForMoreMessages('Juno', 0);
  await phone.press('More options');
  await phone.press('Voice call');
  await page.getByRole('radio', { name: /^Warm/ }).click();
  await phone.press('Save');
  await waitUntilCallConnects(phone);

  await page.reload();
  await phone.press('Cancel');
  await phone.openChat('Juno');
  await findCallRecords(phone).filter({ hasText: 'Call time' }).waitFor();
});
