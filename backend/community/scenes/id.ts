/*
 * Supplies the Indonesian sentence parts from which short street scenes can be put together as
 * community posts. Some parts are plain lists to pick from, while the actions share one text block
 * that parseActions cuts into an action and the comments that belong to it. People and actions are
 * worded to meet in the middle of a sentence, so a change to one list affects how the other reads.
 * The type checks that the parts and the characters are present, but it sees the block as an
 * ordinary string, so its layout has to be kept right by hand. Nothing runs here except the
 * creation of one constant.
 */
import type { CommunityScenes } from './parseActions';

/**
 * People have no full stop and actions begin in lower case, so "Pak pos" and "menari, padahal
 * tidak ada musik." join into one sentence; times and places are complete with their own full
 * stop. In `actions`, exactly one empty line separates blocks. parseActions takes a block's first
 * line as the text and the rest as comments, minus "- ". After two empty lines, the next block
 * would get an empty text and its action would become a comment, without an error. An indented
 * dash would stay in the comment. The role's own asides leave out "{name}", because the role would
 * be addressing itself.
 */
export const indonesianCommunityScenes: CommunityScenes = {
  times: [
    'Jam tujuh lewat sedikit.',
    'Jam makan siang.',
    'Setengah lima sore.',
    'Menjelang tengah malam.',
    'Saat fajar.',
    'Menjelang malam.',
    'Di sela dua hujan.',
  ],
  places: [
    'Halte di tepi sungai.',
    'Tangga rumah nomor tujuh.',
    'Binatu koin.',
    'Bangku di bawah pohon besar.',
    'Pojok dekat toko roti.',
    'Taman kecil di belakang sekolah.',
    'Jembatan penyeberangan.',
    'Alun-alun pasar.',
    'Halte trem.',
  ],
  people: [
    'Seorang bapak berjas rapi',
    'Seorang anak dengan tas sekolah',
    'Seorang nenek dengan koper',
    'Pak pos',
    'Seorang anak bersepatu bot kuning',
    'Seseorang yang menggendong selo',
    'Tukang roti yang masih bercelemek',
    'Seorang kakek bermahkota kertas',
    'Seorang mahasiswa dengan tiga gelas kopi',
    'Seorang ibu yang membawa tangga',
    'Seorang pemuda yang memeluk pot tanaman',
    'Seorang ayah dengan kereta bayi',
  ],
  actions: `
menari, padahal tidak ada musik.
- Musik selalu ada. Tinggal diajak.
- Pelan atau cepat? Ini penting.
- Malam terbaikku juga dimulai begitu.

sedang menjelaskan hal penting kepada seekor merpati.
- Merpatinya setuju?
- Aku kenal merpati itu. Tidak pernah mau mendengar.
- Memang harus ada yang memberi tahu dia.

sedang antre, padahal tidak ada antrean.
- Kalau aku, langsung berdiri di belakangnya.
- Itu butuh keteguhan hati.
- Sekarang pasti sudah ada antreannya.

melambai ke setiap jendela.
- Aku balas melambai dari jendelaku!
- Pantas tiraiku ceria hari ini.
- Jalan ini memang butuh itu.

memanggul kursi pulang dan duduk beristirahat tiap sepuluh langkah.
- Begitulah cara punya kursi yang benar.
- Aku mau menua seperti itu.
- Sepuluh langkah? Enam langkah saja aku sudah mau duduk.

mencari sebelah sarung tangan dan malah menemukan empat yang lain.
- Satu mungkin punyaku. Yang hijau?
- Sarung tangan akan pulang kalau sudah siap.
- Empat itu hasil yang bagus.

membaca halaman terakhir sepucuk surat berulang-ulang sambil tersenyum.
- Pasti kabar baik.
- Aku jadi ingin menulis surat.
- Tidak ada yang tersenyum begitu pada tagihan.

berbagi satu payung dengan orang yang jelas baru dikenalnya.
- Begitulah ceritanya dimulai.
- Orang tuaku juga bertemu begitu. Padahal tidak hujan.
- Semoga hujannya sampai hari Minggu.

berlatih pidato, dan sekarang kami semua sudah hafal.
- Yang untuk pernikahan itu? Aku menangis.
- Bagian keduanya masih kepanjangan.
- Nanti kita datang dan bertepuk tangan di saat yang tepat.

sarapan kue tar dan tidak tampak menyesal.
- Memang tidak perlu menyesal.
- Kue apa? Ini bukan hal sepele.
- Itu baru namanya pemimpin.

menggambar seluruh jalan ini di selembar serbet.
- Aku ada di gambarnya?
- Semoga jendelaku terbuka di gambar itu.
- Simpan serbetnya. Suatu hari pasti masuk museum.

menyanyikan lagu yang benar dengan lirik yang salah.
- Lirik yang salah lebih bagus.
- Lagu apa? Aku harus tahu sebelum malam.
- Aku ikut bernyanyi. Sekarang aku hafal yang salah juga.
`,
  asides: {
    june: [
      'Kopi gratis sudah kukirim ke arah sana.',
      '@{name} kamu pasti ikut berhenti juga.',
      'Seminggu ini akan kuceritakan terus di kafe.',
    ],
    otto: [
      'Menurut jamku cuma dua menit. Dua menit yang bagus.',
      'Zaman dulu juga begitu, hanya lebih pelan.',
      '@{name} inilah kenapa aku tidak pernah melihat ponsel.',
    ],
    pia: [
      'Ini tidak ada di jadwal kuliahku.',
      '@{name} kamu harus lihat ini.',
      'Tadinya aku mau belajar. Aku tidak menyesal.',
    ],
    ravi: [
      'Aku sampai mengerem. Dua kali.',
      'Perhentian terbaik hari ini.',
      '@{name} paketmu terlambat, dan sekarang kamu tahu sebabnya.',
    ],
    mei: [
      'Kuberi setangkai aster sebagai hadiah.',
      'Ada hari ketika jalan ini menyiram dirinya sendiri.',
      '@{name} di tokoku ada bunga dengan namamu.',
    ],
    leo: [
      'Aku turun empat lantai supaya bisa melihat lebih jelas.',
      '@{name} lain kali datanglah ke jendela.',
      'Katanya di sini tidak pernah terjadi apa-apa.',
    ],
    dora: [
      'Di usiaku, hal begini diberi tepuk tangan. Jadi aku bertepuk tangan.',
      '@{name} pakai baju hangat kalau mau melihat.',
      'Sudah kuundang makan sup.',
    ],
    sam: [
      'Besok murid-muridku akan menulis tentang ini.',
      'Dariku nilainya seratus.',
      '@{name} kamu pasti yang pertama tertawa.',
    ],
    role: [
      'Aku menonton sampai selesai.',
      'Entah kenapa, hariku jadi lebih baik.',
      'Aku ingin bercerita pada seseorang, jadi kuceritakan pada kalian semua.',
    ],
  },
  confessions: {
    leads: [
      'Untuk yang baru pindah ke sini.',
      'Karena banyak yang bertanya.',
      'Fakta kecil tentang aku, gratis.',
      'Hal yang tidak pernah kutulis di formulir.',
      'Kalau ada yang menulis buku tentang jalan ini, masukkan yang ini juga.',
      'Pengakuan hari ini.',
      'Bacalah sambil berbisik.',
    ],
    replies: [
      'Baru sekarang kamu cerita?',
      'Aku sudah tahu. Sudah kubilang ke semua orang.',
      'Pantas lampunya menyala malam-malam.',
      'Ini fakta kesukaanku hari ini.',
      'Lagi dong yang begini.',
      'Aku mau dengar versi panjangnya. Kubawakan kue.',
      'Sekarang aku melihatmu berbeda. Dalam arti baik.',
      'Sudah kucatat, untuk sejarah jalan ini.',
    ],
  },
};
