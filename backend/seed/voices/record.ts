import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { runEspeak } from '../../speech/runEspeak';

const sampleTexts: Record<string, string> = {
  m001: "Hi, it's me. Sit down, and tell me about your day.",
  m002: "Good evening. It's late. Let's talk quietly for a while.",
  m003: 'Good morning! The sun is out, and so are we. Where to?',
  m004: 'I have seen a few winters. This one, too, will pass.',
  m005: 'Close your eyes. I will stay until you are asleep.',
  m006: 'Hey, listen to this beat! Okay, one more time, from the top.',
  f001: 'Five more minutes. Then I will get up. Maybe.',
  f002: 'I heard you. Let me think about it. Here is my answer.',
  f003: 'You did well today. I made some tea for us.',
  f004: 'You remembered! I was hoping that you would call.',
  f005: 'Wait, what is that? And that? Come on, let us have a look!',
  f006: 'There are two ways to do this. I would take the second one.',
};

/**
 * Records the samples of the voices that the app offers: `npx tsx backend/seed/voices/record.ts`.
 * Needs the commands `espeak-ng` and `lame`.
 */
async function recordVoiceSamples(): Promise<void> {
  for (const [voice, text] of Object.entries(sampleTexts)) {
    const input = await runEspeak({ text, voice }, 'en');
    const lameOptions = ['--quiet', '-m', 'm', '-b', '48', '-', '-'];
    writeFileSync(join(__dirname, `${voice}.mp3`), execFileSync('lame', lameOptions, { input }));
  }
}

void recordVoiceSamples();
