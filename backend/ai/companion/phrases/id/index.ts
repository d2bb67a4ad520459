import { replaceWords } from '../phrasebook';
import type { Phrasebook } from '../phrasebook';
import { roleQuestionLines } from './roleQuestionLines';
import { indonesianPatterns } from './indonesianPatterns';
import { lines } from './lines';
import { eventLines } from './eventLines';
import { remarkLines } from './remarkLines';
import { subjectLines } from './subjectLines';

const abbreviations = {
  gmn: 'gimana',
  udh: 'udah',
  sdh: 'sudah',
  blm: 'belum',
  yg: 'yang',
  gk: 'gak',
  bgt: 'banget',
  km: 'kamu',
  kmu: 'kamu',
  aq: 'aku',
  klo: 'kalau',
  kalo: 'kalau',
  jg: 'juga',
  tp: 'tapi',
  krn: 'karena',
  dmn: 'di mana',
  lg: 'lagi',
  bs: 'bisa',
  org: 'orang',
  knp: 'kenapa',
  makasi: 'makasih',
};

/** Swaps "I" and "you", also as endings: "rumahku" (my house) becomes "rumahmu" (your house). */
const swapIAndYou = (text: string): string =>
  replaceWords(text, {
    aku: 'kamu',
    saya: 'kamu',
    kamu: 'aku',
    anda: 'aku',
    gue: 'kamu',
    lo: 'aku',
  }).replace(/\b(\w{3,})(?<!te|la|ta)(ku|mu)\b/gi, (_, word: string, owner: string) =>
    owner.toLowerCase() === 'ku' ? `${word}mu` : `${word}ku`,
  );

export const indonesianPhrasebook: Phrasebook = {
  patterns: indonesianPatterns,
  answers: { ...remarkLines, ...roleQuestionLines, ...subjectLines },
  ...lines,
  ...eventLines,
  factPatterns: {
    self: /./,
    work: /menggambar|membawakan acara|toko roti|dokter hewan|meneliti|kapten|memperbaiki jam|kondektur|penginapan|robot|detektif|perawat|menyetel|merawat kebun/i,
    home: /tinggal|lantai|kota/i,
    origin: /besar di|umur sembilan|lahir|turun-temurun/i,
    pets: /kucing|anjing|ragi|(?<!gara-gara )angsa/i,
    family: /kakak|adik|menikah|sahabat|orang tua|nenek/i,
    food: /sup|masak|kopi|(?<!tukang )roti|sereal|selai|panekuk|tomat/i,
    music: /selo|piringan|band|radio|suara|piano|bersenandung/i,
    hobbies: /belajar|mengumpulkan|memperbaiki|sepeda|daftar|membuat|berenang|catur/i,
  },
  mentionsWriting: /kubaca|membaca|kamu menulis|papan ketik|membalas/i,
  comma: ', ',
  normalize: (text) => replaceWords(text, abbreviations),
  swapPersons: swapIAndYou,
  toFirstPerson: (sentence) => {
    // In a persona, "kamu" (you) usually means the role. But if the persona calls the role "dia"
    // (she), "kamu" means the user.
    if (/^dia\b.*(\bkamu\b|\w{3}mu\b)/i.test(sentence)) return sentence.replace(/\bdia\b/gi, 'aku');
    if (/\b(kamu|anda)\b/i.test(sentence)) return swapIAndYou(sentence);
    const isOfRole = /\bdia\b/i.test(sentence);
    return isOfRole ? swapIAndYou(sentence.replace(/\bdia\b/gi, 'kamu')) : sentence;
  },
};
