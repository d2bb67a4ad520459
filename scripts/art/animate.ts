import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { qixiFestival } from './animations/qixiFestival';
import { snow } from './animations/snow';
import { springFestival } from './animations/springFestival';

const folder = join(__dirname, '..', '..', 'assets', 'animations');

// This script generates the animations for festivals: `npx tsx scripts/art/animate.ts`.
const files = {
  snow,
  'spring-festival': springFestival,
  'qixi-festival': qixiFestival,
};

mkdirSync(folder, { recursive: true });
for (const [name, animation] of Object.entries(files)) {
  writeFileSync(join(folder, `${name}.json`), `${JSON.stringify(animation)}\n`);
}
