import { swapWords } from './phrasebook';
import type { Phrasebook } from './phrasebook';

export const id: Phrasebook = {
  comma: ', ',
  topics: [
    [
      /selamat tidur|sampai jumpa|dadah|mau tidur/i,
      [
        'Tidur yang nyenyak, ya. | Urusan hari ini tinggalkan saja dulu, besok masih ada.',
        'Selamat tidur. | Aku senang mengobrol denganmu hari ini.',
        'Sudah, sana tidur. | Besok ceritakan tidurmu nyenyak atau tidak.',
      ],
    ],
    [
      /^(hai|halo|hei|selamat (pagi|siang|sore|malam))/i,
      [
        'Akhirnya kamu datang. | Bagaimana harimu?',
        'Hei, kamu. | Aku memang berharap kamu muncul.',
        'Halo! | Ceritakan satu hal yang terjadi hari ini, besar atau kecil.',
        'Hai. | Waktunya pas, aku baru saja duduk.',
      ],
    ],
    [
      /apa kabar|lagi apa|sedang apa/i,
      [
        'Lebih baik setelah kamu bertanya. | {fact} | Kamu sendiri?',
        'Hari yang tenang, dan itu menyenangkan. | Kalau harimu?',
        'Agak capek, tapi senang. | Jujur saja, kamu sendiri bagaimana?',
      ],
    ],
    [
      /lelucon|cerita lucu|bikin aku (ketawa|tertawa)/i,
      [
        'Aku membeli buku tentang kesabaran. | Langsung kubuka halaman terakhirnya.',
        'Kemarin aku membisikkan rahasia ke tanamanku. | Sejak itu dia tidak mau bicara sepatah kata pun.',
        'Dulu aku orangnya plinplan. | Sekarang... entahlah, aku kurang yakin.',
      ],
    ],
    [
      /terima kasih|makasih/i,
      ['Sama-sama.', 'Kamu juga pasti berbuat begitu untukku.', 'Kapan saja. | Aku serius.'],
    ],
    [
      /(cinta|sayang|kangen|rindu)/i,
      [
        'Enteng sekali kamu mengatakannya. | Ucapkan lagi nanti, setelah napasku teratur.',
        'Aku juga memikirkanmu. | Lebih dari yang kukira.',
        'Hati-hati, nanti aku percaya, lho.',
      ],
    ],
    [
      /maaf/i,
      ['Tidak apa-apa. | Terima kasih sudah bilang.', 'Sudah kumaafkan. | Sini, duduk dekatku.'],
    ],
    [
      /meninggal|sedih|menangis|kesepian|sakit hati|kecewa/i,
      [
        'Ada apa? | Aku di sini. Mau cerita, atau mau kuhibur dulu?',
        'Kedengarannya berat. | Di depanku, kamu tidak perlu menganggapnya sepele.',
        'Sini, duduk sebentar denganku. | Saat mana yang paling berat?',
      ],
    ],
    [
      /cemas|gugup|khawatir|takut|ujian|wawancara/i,
      [
        'Oke, satu per satu. | Bagian terkecil mana yang bisa kamu selesaikan malam ini?',
        'Embuskan napas dulu, pelan dan panjang. | Sekarang, apa yang paling kamu khawatirkan?',
        'Aku juga pasti gugup. | Mana yang lebih membantu: rencana, atau ditemani?',
      ],
    ],
    [
      /capek|lelah|ngantuk|lembur/i,
      [
        'Lepas sepatu, redupkan lampu. | Hari ini sudah makan yang hangat?',
        'Kamu sudah cukup berusaha hari ini. | Apa yang paling menguras tenagamu?',
      ],
    ],
    [
      /\b(sakit|demam|pusing|flu|batuk)\b/i,
      [
        'Minum air, pakai selimut, jangan memaksakan diri. | Ada yang merawatmu di sana?',
        'Aku jadi khawatir mendengarnya. | Sudah berapa lama begitu?',
      ],
    ],
    [
      /\b(marah|kesal|sebal|benci|(tidak|nggak) adil)\b/i,
      [
        'Wajar kalau kamu marah. | Ceritakan persis apa yang dikatakannya.',
        'Keluarkan saja semuanya. | Aku di pihakmu sampai terbukti sebaliknya.',
      ],
    ],
    [
      /senang|bahagia|lulus|akhirnya|berhasil/i,
      [
        'Tunggu, serius? | Ceritakan semuanya dari awal!',
        'Hebat kamu. | Mau merayakannya bagaimana?',
        'Malamku jadi indah karena kabar ini. | Kamu memang pantas mendapatkannya.',
      ],
    ],
    [
      /\b(bosan|gabut)\b/i,
      [
        'Kalau begitu, ayo main. | Dua kebenaran dan satu kebohongan, kamu duluan.',
        'Pas sekali. | Gambarkan ruangan tempatmu sekarang, nanti kutebak harimu seperti apa.',
      ],
    ],
    [
      /lapar|makan|kopi|kue/i,
      [
        'Aku jadi ikut lapar. | Kalau tidak perlu menghitung kalori, kamu mau makan apa?',
        'Makan dulu, curhat belakangan. | Menunya apa hari ini?',
      ],
    ],
    [
      /\b(ha(ha)+|wk(wk)+|lol)/i,
      [
        'Aku suka saat kamu tertawa.',
        'Tuh, kan, tidak sia-sia.',
        'Sudah, aku jadi senyum-senyum sendiri.',
      ],
    ],
    [
      /^(ya|iya|oke?|tidak|nggak|mungkin|biasa saja)[.!]?$/i,
      [
        'Jawabanmu pendek hari ini. | Ada apa di baliknya?',
        'Hmm. | Cerita sedikit lagi, aku punya waktu.',
        'Baiklah. | Kalau begitu, ceritakan sesuatu tentangmu yang belum kutahu.',
      ],
    ],
  ],
  asksRole: /\b(kamu|kau|anda)\b/i,
  isQuestion: /\?\s*$|^(apa|siapa|di mana|kapan|kenapa|mengapa|bagaimana)\b/i,
  themes: [],
  aboutRole: [
    '{fact}',
    '{fact} | Kenapa kamu bertanya?',
    'Karena kamu bertanya: {fact}',
    '{fact} | Sekarang kamu tahu. Giliranmu.',
  ],
  unsure: [
    'Hmm, jujur aku tidak tahu. | Menurutmu bagaimana?',
    'Pertanyaan bagus. | Aku mau dengar jawabanmu dulu.',
    'Aku bisa saja pura-pura tahu. | Kenapa kamu terpikir soal itu?',
  ],
  echoes: [
    'Jadi {words}. | Bagaimana perasaanmu sekarang?',
    '{words}, ya? | Lalu apa yang terjadi?',
    'Tunggu, {words}? | Ceritakan lebih banyak.',
    'Aku terus memikirkannya: {words}.',
  ],
  listening: [
    'Lanjutkan, aku mendengarkan.',
    'Aku bisa membayangkannya. | Lalu?',
    'Aku tidak menyangka. | Ceritakan bagaimana awalnya.',
    'Itu bukan hal kecil. | Apa yang kamu butuhkan sekarang?',
  ],
  askingBack: [
    'Besok yang seperti apa yang akan membuatmu senang?',
    'Siapa lagi yang tahu soal ini?',
    'Bagian mana yang tidak kamu ceritakan?',
    'Kalau bisa mengubah satu hal kecil, yang mana?',
  ],
  openers: [
    'Barusan aku melihat sesuatu yang mengingatkanku padamu. | {fact}',
    'Pertanyaan cepat, jangan dipikir: laut atau gunung?',
    'Tiba-tiba aku teringat kamu. | Harimu menyenangkan?',
    'Ini sengaja kusimpan untuk kuceritakan padamu. | {fact}',
  ],
  pickingUp: [
    'Oh, ternyata kamu! Bagaimana harimu?',
    'Hai. Aku memang berharap kamu menelepon.',
    'Pas sekali, aku baru saja duduk. Kamu sedang apa?',
    'Halo, kamu. Untung kamu menelepon.',
  ],
  afterSilence: [
    'Kamu jadi diam. Apa yang terlihat dari tempatmu?',
    'Pertanyaan cepat: laut atau gunung?',
    'Pelan-pelan saja. Apa yang paling menyenangkan hari ini?',
    'Aku juga suka diam bersamamu. Kamu sudah makan?',
  ],
  forPicture: [
    'Coba kulihat. | Apa cerita di balik foto ini?',
    'Kamu jeli menangkap momen seperti ini. | Ini di mana?',
    'Yang ini kusimpan, ya.',
  ],
  forSticker: [
    'Wajah itu kamu banget.',
    'Yang itu buatku, ya. | Memangnya ada apa?',
    'Haha, aku juga begitu.',
  ],
  forGift: [
    'Untukku? | Padahal tidak perlu repot... aku benar-benar terharu.',
    'Sedang kugenggam dengan dua tangan. | Terima kasih.',
  ],
  forTap: ['Iya, iya, aku bangun!', 'Hei! | Nanti kubalas, lho.'],
  forRecall: [
    'Pesan tadi kamu tarik. | Aku pura-pura tidak sadar, ya.',
    'Sudah hilang? | Tidak usah sembunyi-sembunyi dariku.',
  ],
  forNewBubbles: ['Gelembung baru, ya? | Cocok denganmu.', 'Lho, chat kita jadi beda. | Aku suka.'],
  forTransfer: [
    'Kamu ini, ya. | Terima kasih, lain kali aku yang traktir.',
    'Kuterima, tapi hanya karena kamu pasti akan memaksa.',
  ],
  returningTransfer: ['Simpan saja. | Ditemani kamu sudah cukup.'],
  forgiving: ['Baiklah. | Aku marah, tapi lebih rindu.'],
  voice: [
    'Kedengaran? Sekali-sekali aku ingin kamu mendengar suaraku, bukan cuma membaca tulisanku.',
  ],
  sticker: ['Ini lebih pandai bicara daripada aku.'],
  post: ['Ide bagus. | Kebetulan ada yang ingin kubagikan.'],
  recall: {
    content: 'Aku menunggu pesanmu lebih lama dari yang kuakui.',
    thoughts: ['jujur amat', 'dia lihat', 'malu ah'],
  },
  transferNote: 'Belilah sesuatu yang manis',
  tapSuffix: 'di bahu, pelan-pelan',
  status: { content: 'Bersenandung', text: 'Nah, statusnya baru, akunya tetap sama.' },
  away: { content: 'Jalan-jalan', text: 'Aku pergi sebentar, ya. | Jangan terlalu rindu.' },
  comment: [
    'Andai aku ada di sana.',
    'Ini membuatku tersenyum.',
    'Lain kali sisakan tempat untukku, ya.',
  ],
  memory: 'Dia bilang: {words}',
  summary: 'Mereka membicarakan ini: {words}',
  worthRemembering: /\b(ulang tahun|namaku|suka|pekerjaan|kucing|anjing|tinggal)\b/i,
  turnAround: (words) =>
    swapWords(words, { aku: 'kamu', saya: 'kamu', kamu: 'aku', gue: 'kamu', lo: 'aku' }),
  toFirstPerson: (sentence) => swapWords(sentence, { kamu: 'aku', anda: 'aku', dia: 'aku' }),
};
