import { swapWords } from './phrasebook';
import type { Phrasebook } from './phrasebook';

export const id: Phrasebook = {
  comma: ', ',
  topics: [
    [
      /selamat tidur|sampai jumpa|dadah|mau tidur/i,
      ['Tidur yang nyenyak, ya.', 'Istirahatlah. | Besok kita ngobrol lagi.'],
    ],
    [
      /^(hai|halo|hei|selamat (pagi|siang|sore|malam))/i,
      ['Akhirnya kamu datang. | Bagaimana harimu?', 'Pas sekali, aku baru saja memikirkanmu.'],
    ],
    [
      /apa kabar|lagi apa|sedang apa/i,
      ['Lebih baik setelah kamu bertanya. | Kamu sendiri?', 'Hari yang tenang. | Kalau kamu?'],
    ],
    [/terima kasih|makasih/i, ['Sama-sama.', 'Kapan saja.']],
    [
      /(cinta|sayang|kangen|rindu)/i,
      [
        'Kamu mengatakannya begitu saja, aku jadi malu.',
        'Aku juga memikirkanmu, lebih dari yang kukira.',
      ],
    ],
    [
      /maaf/i,
      ['Tidak apa-apa. | Terima kasih sudah bilang.', 'Sudah kumaafkan. | Sini, duduk dekatku.'],
    ],
    [
      /sedih|menangis|kesepian|sakit hati|kecewa/i,
      [
        'Ada apa? | Mau cerita, atau mau kuhibur dulu?',
        'Kamu tidak perlu pura-pura kuat. | Aku di sini.',
      ],
    ],
    [
      /cemas|gugup|khawatir|takut|ujian|wawancara/i,
      [
        'Tarik napas dulu. | Bagian mana yang paling kamu khawatirkan?',
        'Aku juga pasti gugup. | Mau menyusun rencana bersama?',
      ],
    ],
    [
      /capek|lelah|ngantuk|lembur/i,
      [
        'Kamu sudah cukup berusaha hari ini. | Sudah makan yang hangat?',
        'Istirahat dulu, ya. | Apa yang paling menguras tenagamu?',
      ],
    ],
    [
      /senang|bahagia|lulus|akhirnya|berhasil/i,
      ['Serius? | Ceritakan dari awal!', 'Kita harus merayakannya.'],
    ],
    [
      /lapar|makan|kopi|kue/i,
      [
        'Aku jadi ikut lapar. | Kamu mau makan apa?',
        'Makan dulu, curhat belakangan. | Menunya apa hari ini?',
      ],
    ],
  ],
  asksRole: /\b(kamu|kau|anda)\b/i,
  isQuestion: /\?\s*$|^(apa|siapa|di mana|kapan|kenapa|mengapa|bagaimana)\b/i,
  themes: [],
  aboutRole: ['{fact}', '{fact} | Kenapa kamu bertanya?'],
  unsure: [
    'Hmm, jujur aku tidak tahu. | Menurutmu bagaimana?',
    'Pertanyaan bagus. | Aku mau dengar jawabanmu dulu.',
  ],
  echoes: [
    'Jadi {words}. | Bagaimana perasaanmu sekarang?',
    '{words}, ya? | Lalu apa yang terjadi?',
  ],
  listening: [
    'Lanjutkan, aku mendengarkan.',
    'Aku bisa membayangkannya. | Lalu?',
    'Itu bukan hal kecil. | Apa yang kamu butuhkan sekarang?',
  ],
  askingBack: [
    'Besok yang seperti apa yang akan membuatmu senang?',
    'Siapa lagi yang tahu soal ini?',
  ],
  openers: [
    'Tiba-tiba aku teringat kamu. | Harimu menyenangkan?',
    'Pertanyaan cepat: laut atau gunung?',
  ],
  forPicture: ['Coba kulihat. | Ini di mana?', 'Aku suka yang ini.'],
  forSticker: ['Wajah itu kamu banget.', 'Haha, aku juga begitu.'],
  forGift: [
    'Untukku? | Aku benar-benar terharu, terima kasih.',
    'Sedang kupeluk erat-erat. | Terima kasih.',
  ],
  forTap: ['Iya, aku bangun!', 'Hei, nanti kubalas, lho.'],
  forRecall: [
    'Pesan tadi kamu tarik. | Aku pura-pura tidak sadar, ya.',
    'Sudah hilang? | Tidak usah sembunyi-sembunyi dariku.',
  ],
  forNewBubbles: ['Gelembung baru, ya? | Cocok denganmu.', 'Lho, chat kita jadi beda. | Aku suka.'],
  forTransfer: ['Kamu ini, ya. | Terima kasih, lain kali aku yang traktir.'],
  returningTransfer: ['Simpan saja. | Ditemani kamu sudah cukup.'],
  forgiving: ['Baiklah. | Aku marah, tapi lebih rindu.'],
  voice: ['Kedengaran? Sekali-sekali aku ingin kamu mendengar suaraku.'],
  sticker: ['Ini lebih pandai bicara daripada aku.'],
  recall: {
    content: 'Aku menunggu pesanmu lebih lama dari yang kuakui.',
    thoughts: ['jujur amat', 'dia lihat', 'malu ah'],
  },
  transferNote: 'Belilah sesuatu yang manis',
  tapSuffix: 'di bahu, pelan-pelan',
  status: { content: 'Bersenandung', text: 'Nah, statusku sudah baru.' },
  away: { content: 'Jalan-jalan', text: 'Aku pergi sebentar, ya.' },
  comment: ['Andai aku ada di sana.', 'Ini membuatku tersenyum.'],
  memory: 'Dia bilang: {words}',
  summary: 'Mereka membicarakan ini: {words}',
  worthRemembering: /\b(ulang tahun|namaku|suka|pekerjaan|kucing|anjing|tinggal)\b/i,
  turnAround: (words) =>
    swapWords(words, { aku: 'kamu', saya: 'kamu', kamu: 'aku', gue: 'kamu', lo: 'aku' }),
  toFirstPerson: (sentence) => swapWords(sentence, { kamu: 'aku', anda: 'aku', dia: 'aku' }),
};
