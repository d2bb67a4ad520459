import { swapWords } from '../phrasebook';
import type { Phrasebook } from '../phrasebook';
import { hearing } from './hearing';
import { lines } from './lines';
import { occasions } from './occasions';
import { remarks } from './remarks';
import { subjects } from './subjects';

export const id: Phrasebook = {
  hearing,
  answers: { ...remarks, ...subjects },
  ...lines,
  ...occasions,
  facts: {
    self: /./,
    work: /menggambar|membawakan acara|toko roti|dokter hewan|meneliti|kapten|memperbaiki jam|kondektur|penginapan|robot|detektif|perawat|menyetel|merawat kebun/i,
    home: /tinggal|lantai|kota/i,
    origin: /besar di|umur sembilan|lahir|turun-temurun/i,
    pets: /kucing|anjing|ragi|angsa/i,
    family: /kakak|adik|menikah|sahabat|orang tua|nenek/i,
    food: /sup|masak|kopi|roti|sereal|selai|panekuk|tomat/i,
    music: /selo|piringan|band|radio|suara|piano|bersenandung/i,
    hobbies: /belajar|mengumpulkan|memperbaiki|sepeda|daftar|membuat|berenang|catur/i,
  },
  comma: ', ',
  turnAround: (words) =>
    swapWords(words, {
      aku: 'kamu',
      saya: 'kamu',
      kamu: 'aku',
      gue: 'kamu',
      lo: 'aku',
    }).replace(/\b(\w{3,})(?<!te|la)(ku|mu)\b/gi, (_, word: string, owner: string) =>
      owner.toLowerCase() === 'ku' ? `${word}mu` : `${word}ku`,
    ),
  toFirstPerson: (sentence) => swapWords(sentence, { kamu: 'aku', anda: 'aku', dia: 'aku' }),
};
