import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** How a voice speaks: a variant of the synthesiser, its pitch (0 to 99) and words a minute. */
type Manner = [variant: string, pitch: number, speed: number, words: string];

const manners: Record<string, Manner> = {
  m001: ['m3', 45, 145, "Hi, it's me. Sit down, and tell me about your day."],
  m002: ['m7', 12, 130, "Good evening. It's late. Let's talk quietly for a while."],
  m003: ['m1', 68, 170, 'Good morning! The sun is out, and so are we. Where to?'],
  m004: ['m2', 25, 125, 'I have seen a few winters. This one, too, will pass.'],
  m005: ['whisper', 50, 125, 'Close your eyes. I will stay until you are asleep.'],
  m006: ['m4', 60, 178, 'Hey, listen to this beat! Okay, one more time, from the top.'],
  f001: ['f2', 38, 125, 'Five more minutes. Then I will get up. Maybe.'],
  f002: ['f4', 30, 145, 'I heard you. Let me think about it. Here is my answer.'],
  f003: ['f5', 50, 130, 'You did well today. I made some tea for us.'],
  f004: ['f3', 72, 155, 'You remembered! I was hoping that you would call.'],
  f005: ['f1', 78, 182, 'Wait, what is that? And that? Come on, let us have a look!'],
  f006: ['f2', 25, 140, 'There are two ways to do this. I would take the second one.'],
};

/**
 * Speaks the samples of the voices that the app offers: `npx tsx backend/seed/voices/record.ts`.
 * It needs the commands `espeak-ng` and `lame`.
 */
for (const [code, [variant, pitch, speed, words]] of Object.entries(manners)) {
  const options = ['-v', `en-us+${variant}`, '-p', String(pitch), '-s', String(speed)];
  const wave = execFileSync('espeak-ng', [...options, '--stdout', words]);
  const quietly = ['--quiet', '-m', 'm', '-b', '48', '-', '-'];
  writeFileSync(join(__dirname, `${code}.mp3`), execFileSync('lame', quietly, { input: wave }));
}
