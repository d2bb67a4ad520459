/**
 * The duration limits that users see. The app also accepts some other durations: see
 * `ALLOWED_AUDIO_LENGTH_SECONDS`.
 */
export const VOICE_UPLOAD_DURATION_SECONDS = { min: 15, max: 40 };
/**
 * The durations that the app really accepts, in seconds. Users see the stricter limits in
 * `VOICE_UPLOAD_DURATION_SECONDS`.
 */
export const ALLOWED_AUDIO_LENGTH_SECONDS = { min: 10, max: 300 };
export const VOICE_UPLOAD_MAX_SIZE_MB = 20;
export const VOICE_UPLOAD_MAX_SIZE_BYTES = VOICE_UPLOAD_MAX_SIZE_MB * 1024 * 1024;

/** The MIME types that can be uploaded, in lower case. */
export const VOICE_UPLOAD_ALLOWED_MIME_TYPES: ReadonlySet<string> = new Set([
  'audio/mpeg',
  'audio/wav',
  'audio/x-wav',
  'audio/mp4',
  'audio/x-m4a',
  'audio/aac',
  'audio/mp4a-latm',
  'audio/flac',
  'audio/x-flac',
  'audio/ogg',
  'application/ogg',
  'audio/opus',
  'audio/amr',
  'audio/3gpp',
  'audio/webm',
  'video/mp4',
  'video/x-m4v',
  'video/quicktime',
  'video/matroska',
  'video/x-matroska',
  'video/mkv',
  'audio/matroska',
  'audio/x-matroska',
  'application/x-matroska',
  'video/x-msvideo',
  'video/x-flv',
  'video/webm',
  'video/mp2t',
  'video/mpeg',
  'video/ogg',
  'audio/aiff',
  'audio/x-aiff',
]);

/** Maps file extensions to MIME types. Used if the device does not know the MIME type of a file. */
export const VOICE_UPLOAD_EXTENSION_MIME_TYPES: ReadonlyMap<string, string> = new Map([
  ['mp3', 'audio/mpeg'],
  ['wav', 'audio/wav'],
  ['m4a', 'audio/mp4'],
  ['m4v', 'video/x-m4v'],
  ['aac', 'audio/aac'],
  ['flac', 'audio/flac'],
  ['ogg', 'audio/ogg'],
  ['ogv', 'video/ogg'],
  ['opus', 'audio/opus'],
  ['amr', 'audio/amr'],
  ['3gp', 'audio/3gpp'],
  ['3gpp', 'audio/3gpp'],
  ['mp4', 'audio/mp4'],
  ['mov', 'video/quicktime'],
  ['mkv', 'video/x-matroska'],
  ['mka', 'audio/x-matroska'],
  ['avi', 'video/x-msvideo'],
  ['flv', 'video/x-flv'],
  ['webm', 'video/webm'],
  ['ts', 'video/mp2t'],
  ['m2ts', 'video/mp2t'],
  ['mpg', 'video/mpeg'],
  ['mpeg', 'video/mpeg'],
  ['aiff', 'audio/aiff'],
  ['aif', 'audio/aiff'],
]);

/** The file formats that the help page lists. Rare formats are left out. */
export const VOICE_UPLOAD_SUPPORTED_FORMAT_ROWS: readonly [format: string, extensions: string][] = [
  ['MP4 / M4A / M4V', '.mp4, .m4a, .m4v'],
  ['MP3', '.mp3'],
  ['MOV (QuickTime)', '.mov'],
  ['Matroska', '.mkv, .mka'],
  ['AVI', '.avi'],
  ['FLV', '.flv'],
  ['WebM', '.webm'],
  ['MPEG-TS / MPEG-PS', '.ts, .m2ts, .mpg, .mpeg'],
  ['OGG', '.ogg, .ogv'],
  ['WAV', '.wav'],
  ['AIFF', '.aiff, .aif'],
  ['FLAC', '.flac'],
  ['Opus', '.opus'],
  ['AMR', '.amr'],
];
