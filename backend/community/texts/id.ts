/*
 * Supplies the Indonesian wording for a role's community, with the same characters and the same
 * sequence of conversations as the English texts. The conversations follow the line format that
 * parsePostsWithComments reads, so ids such as "june" and "role" stay untranslated even where the
 * display name is Indonesian, as with "Yuni, kafe pojok". The type guarantees that the characters
 * have names and that there are two substitutes, but it does not compare the threads with those of
 * another language. If a thread is added, moved or removed in one language, the others have to be
 * changed by hand to stay parallel.
 */
import type { CommunityTexts } from './parseThreads';

/**
 * Names should differ by more than capitals, outer spaces or a leading "@", because findAuthor in
 * storeContent.ts ignores these when it matches an author, and takes the first match in the order
 * of fictionalUserIds. It compares whole names, so "Nenek Dora" is not found by "Dora". In the
 * threads, a role comments once under a neighbour's post and not under its own, and "{name}"
 * occurs just in posts by neighbours. Quotation marks and further colons are harmless: 'pia:
 * Terdengar di trem: "Aku tidak terlambat, ..."' has the author "pia" and a text that starts at
 * "Terdengar". General comments name nobody, so that they suit any post.
 */
export const indonesianCommunityTexts: CommunityTexts = {
  bills: { posts: 'Komunitas: postingan baru', comments: 'Komunitas: komentar tambahan' },
  names: {
    june: 'Yuni, kafe pojok',
    otto: 'Pak Oto, tukang jam',
    pia: 'Pia',
    ravi: 'Ravi si kurir',
    mei: 'Mei, toko bunga',
    leo: 'Leo lantai atas',
    dora: 'Nenek Dora',
    sam: 'Bu Sam',
  },
  substituteNames: ['Momo sebelah rumah', 'Bu Wati lantai empat'],
  threads: `
role: Malam ini sengaja pulang lewat jalan memutar. Seluruh jalan wangi hujan dan masakan entah siapa.
- june: Itu sup bawangku. Sama-sama.
- pia: Jalan memutar adalah jalan yang benar.
- otto: Aku lihat kamu dari jendela. Tanpa payung, seperti biasa.
- dora: Lain kali pencet belku. Selalu ada satu piring lagi.

role: Pengakuan kecil: aku membaca halaman terakhir dulu. Lagi.
- sam: Aku pura-pura tidak melihat ini.
- leo: Setidaknya akhirnya bahagia?
- dora: Di usiaku, itu namanya perencanaan yang baik.
- pia: Sekarang semuanya masuk akal.

role: Hari ini aku memperbaiki sesuatu yang sudah setahun ingin kuperbaiki. Cuma butuh empat menit.
- otto: Selalu cuma empat menit. Yang susah itu setahunnya.
- ravi: Berikutnya bel sepedaku, ya!
- june: Kalimat ini mau kupajang di atas mesin kopi.
- sam: Lalu sisa harimu dipakai untuk apa?

role: Hari ini ada yang bertanya apa yang membuatku bahagia. Aku berpikir sebentar, lalu jadilah sebuah daftar.
- mei: Bacakan daftarnya!
- leo: Apakah nomor satunya orang yang kukira?
- pia: Sekarang aku juga mau punya daftar.
- dora: Simpan di tempat yang mudah ditemukan saat harimu buruk.

role: Ada lagu yang terus terngiang di kepalaku, padahal aku cuma hafal setengah baris.
- leo: Besok senandungkan padaku. Setengahnya lagi biar aku yang cari.
- ravi: Sekarang aku ikut terngiang. Terima kasih banyak, ya.
- sam: Setengah baris yang mana?
- june: Radio di kafeku memutarnya tiap hari jam delapan.

june: Ada yang membayar lima kopi berikutnya lalu menghilang sebelum aku sempat menoleh. @{name} itu kamu?
- ravi: Aku dapat kopi nomor tiga. Kopi terenak seumur hidup.
- role: Kopi apa? Aku tidak tahu apa-apa.
- pia: Persis seperti kata orang yang bersalah.
- otto: Siapa pun itu, sopan sekali orangnya.

otto: Jam di pojok jalan sudah tepat lagi. Sembilan tahun ia terlambat sebelas menit, dan sekarang orang mengeluh ketinggalan bus.
- leo: Seluruh hidupku dibangun di atas sebelas menit itu.
- role: Aku lebih suka waktu jam itu masih memaafkan kita.
- june: Pantas tadi pagi yang sarapan datang lebih awal.
- pia: Bisa tolong buat alarmku terlambat sebelas menit?

mei: Tadi ada yang membeli satu tangkai tulip saja dan melatih kalimatnya padaku tiga kali. Semoga diterima.
- dora: Kalimatnya apa? Aku dan teman-temanku harus tahu.
- sam: Jam enam aku lihat tulip di trem. Ada yang terus tersenyum padanya.
- role: Tiga kali itu cinta. Dua kali cuma gugup.
- ravi: Aku baru mengantar vas ke jalan itu. Pertanda baik!

pia: Dua hari lagi ujian. Semua catatanku sudah diberi lima warna, dan belum ada yang kuhafal.
- sam: Warna itu setengahnya. Setengah yang lebih kecil.
- june: Meja dekat jendela boleh kamu pakai sampai tutup.
- role: Kirim sepuluh soal. Akan kutanyakan sampai kamu bosan menjawab benar.
- dora: Makan yang hangat dulu. Baru belajar.

ravi: Satu paket ke lantai empat, tanpa lift. Isinya satu set barbel.
- leo: Selamat, olahragamu hari ini sudah selesai.
- otto: Mestinya mereka angkat sendiri.
- role: Tolong bilang mereka memberimu minum.
- mei: Mulai sekarang aku cuma akan mengirim bulu.

leo: Untuk yang bernyanyi di tangga semalam: bait keduanya indah sekali. @{name} aku punya dugaan.
- role: Gema di tangga itu bagus. Cuma itu yang bisa kukatakan.
- dora: Pintuku memang sengaja kubuka.
- pia: Ini bakal ada konser, kan?
- ravi: Kukira itu radio!

dora: Aku membuat kue plum terlalu banyak. Ini bukan kesalahan, ini undangan. Lantai dua, sampai habis.
- ravi: Aku sudah di tangga.
- role: Sisakan satu potong pinggirnya untukku, ya.
- otto: Bagian pinggir itu milikku. Kita sudah membicarakannya.
- june: Aku dan kafeku menyerah.

sam: Murid-muridku ingin tahu di mana jalan kita berakhir. Kami berjalan sampai ada yang lapar. Jawabannya: di toko roti.
- mei: Jadi itu pawai yang lewat di depan tokoku!
- role: Pelajaran geografi terbaik yang pernah kudengar.
- otto: Zamanku dulu berakhir di sungai. Di sana juga ada toko roti.
- leo: Penelitian yang patut kuhormati.

mei: Kucing nomor tujuh tidur di pot terbesarku lagi. Sekarang aku cuma menjual barang di sekelilingnya.
- pia: Kucingnya berapa?
- role: Minggu lalu ia tinggal di tempatku satu sore. Ia punya jadwal.
- sam: Kami sudah memilih di kelas. Namanya Tuan Kemangi.
- dora: Hari ini ia sudah makan dua kali di rumahku, dasar pembohong.

otto: @{name} lampumu menyala lagi semalaman. Tidak apa-apa. Senang rasanya tahu ada orang lain yang masih bangun.
- role: Kalau begitu, kubiarkan menyala sedikit lebih lama.
- june: Belum buka kafe, sudah dibuat terharu begini.
- leo: Sebenarnya ada tiga jendela. Aku melambai dari yang ketiga.
- dora: Tidur sana, kalian semua.

pia: Terdengar di trem: "Aku tidak terlambat, aku datang dengan ketegangan." Langsung ingat kamu, @{name}
- ravi: Mau kutulis di jaketku.
- role: Aku setuju dengan setiap katanya.
- sam: Dan setelah membaca ini aku harus mengajar anak-anak.
- otto: Di pekerjaanku, itu namanya terlambat.

june: Di luar hujan, supnya panas, dan kursi yang enak itu kosong. Aku cuma bilang sekali.
- leo: Sepuluh menit!
- role: Jangan ada yang sentuh kursi itu.
- mei: Kubawakan bunga untuk mejanya.
- ravi: Basah, lapar, dan sedang di jalan.
`,
  generalComments: [
    'Aku membacanya dua kali.',
    'Malamku jadi menyenangkan.',
    'Kukira cuma aku yang begitu!',
    'Ceritakan kelanjutannya.',
    'Aku ada di sana. Semuanya benar.',
    'Hari ini aku memang butuh ini.',
    'Kusimpan untuk hari yang buruk.',
    'Kakakku bilang hal yang sama tiap minggu.',
    'Aku senyum-senyum sendiri melihat ponsel.',
    'Ini harus dibahas sambil minum kopi.',
    'Jalan ini lebih seru daripada sinetron.',
    'Siapa yang mau memberi tahu yang lain?',
    'Aku tidak menangis, ini gara-gara bawang.',
    'Coba ulangi, pelan-pelan.',
  ],
};
