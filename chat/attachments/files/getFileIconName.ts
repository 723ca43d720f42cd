/*
 * Finds the icon name for a MIME type. The table lists the types by icon, since that is easier to
 * maintain; when the module loads it is turned round once into a map from type to icon, and each
 * lookup is then a single read of that map.
 */
import type { IconName } from '../../ui/icons/defaultIcons';

/**
 * Builds full types from a prefix and a list parted by whitespace: 'text/' with 'html css' gives
 * 'text/html' and 'text/css'. The lists run over several lines, so any run of spaces and line
 * breaks counts as one gap. Without the trim, whitespace at either end would add the bare prefix
 * as a type.
 */
const under = (prefix: string, endings: string) =>
  endings
    .trim()
    .split(/\s+/)
    .map((ending) => prefix + ending);

/**
 * The satisfies clause checks that each key is an icon name, yet keeps the exact keys for
 * FileIconName below. A plain type annotation would widen them to all of IconName.
 */
const TYPES_BY_ICON = {
  Audio: under(
    'audio/',
    `1d-interleaved-parityfec 32kadpcm 3gpp 3gpp2 aac ac3 AMR AMR-WB amr-wb+ aptx asc
    ATRAC-ADVANCED-LOSSLESS ATRAC-X ATRAC3 basic BV16 BV32 clearmode CN DAT12 dls dsr-es201108
    dsr-es202050 dsr-es202211 dsr-es202212 DV DVI4 eac3 encaprtp EVRC EVRC-QCP EVRC0 EVRC1 EVRCB EVRCB0
    EVRCB1 EVRCNW EVRCNW0 EVRCNW1 EVRCWB EVRCWB0 EVRCWB1 EVS example flexfec fwdred G711-0 G719 G7221 G722
    G723 G726-16 G726-24 G726-32 G726-40 G728 G729 G7291 G729D G729E GSM GSM-EFR GSM-HR-08 iLBC ip-mr_v2.5
    L8 L16 L20 L24 LPC MELP MELP600 MELP1200 MELP2400 mhas mobile-xmf MPA mp4 MP4A-LATM mpa-robust mpeg
    mpeg4-generic ogg opus parityfec PCMA PCMA-WB PCMU PCMU-WB prs.sid raptorfec RED rtp-enc-aescm128
    rtploopback rtp-midi rtx SMV SMV0 SMV-QCP sofa sp-midi speex t140c t38 telephone-event TETRA_ACELP
    TETRA_ACELP_BB tone TSVCIS UEMCLIP ulpfec usac VDVI VMR-WB vnd.3gpp.iufp vnd.4SB vnd.audiokoz vnd.CELP
    vnd.cisco.nse vnd.cmles.radio-events vnd.cns.anp1 vnd.cns.inf1 vnd.dece.audio vnd.digital-winds
    vnd.dlna.adts vnd.dolby.heaac.1 vnd.dolby.heaac.2 vnd.dolby.mlp vnd.dolby.mps vnd.dolby.pl2
    vnd.dolby.pl2x vnd.dolby.pl2z vnd.dolby.pulse.1 vnd.dra vnd.dts vnd.dts.hd vnd.dts.uhd vnd.dvb.file
    vnd.everad.plj vnd.hns.audio vnd.lucent.voice vnd.ms-playready.media.pya vnd.nokia.mobile-xmf
    vnd.nortel.vbk vnd.nuera.ecelp4800 vnd.nuera.ecelp7470 vnd.nuera.ecelp9600 vnd.octel.sbc
    vnd.presonus.multitrack vnd.qcelp vnd.rhetorex.32kadpcm vnd.rip vnd.sealedmedia.softseal.mpeg
    vnd.vmx.cvsd vorbis vorbis-config`,
  ),
  Code: under('text/', `html css javascript xml csv plain`),
  DOC: under(
    'application/',
    `msword msword-template vnd.oasis.opendocument.text vnd.oasis.opendocument.text-template
    vnd.oasis.opendocument.text-flat-xml vnd.openxmlformats-officedocument.wordprocessingml.document
    vnd.openxmlformats-officedocument.wordprocessingml.template vnd.ms-word.document.macroEnabled.12
    vnd.ms-word.template.macroEnabled.12`,
  ),
  PDF: ['application/pdf'],
  Presentation: under(
    'application/',
    `vnd.ms-powerpoint vnd.oasis.opendocument.presentation vnd.oasis.opendocument.presentation-template
    vnd.oasis.opendocument.presentation-flat-xml
    vnd.openxmlformats-officedocument.presentationml.presentation
    vnd.openxmlformats-officedocument.presentationml.template
    vnd.openxmlformats-officedocument.presentationml.slideshow vnd.ms-powerpoint.addin.macroEnabled.12
    vnd.ms-powerpoint.presentation.macroEnabled.12 vnd.ms-powerpoint.template.macroEnabled.12
    vnd.ms-powerpoint.slideshow.macroEnabled.12`,
  ),
  SpreadSheet: under(
    'application/',
    `vnd.ms-excel vnd.oasis.opendocument.spreadsheet vnd.oasis.opendocument.spreadsheet-template
    vnd.oasis.opendocument.spreadsheet-flat-xml vnd.openxmlformats-officedocument.spreadsheetml.sheet
    vnd.openxmlformats-officedocument.spreadsheetml.template vnd.ms-excel.sheet.macroEnabled.12
    vnd.ms-excel.template.macroEnabled.12 vnd.ms-excel.addin.macroEnabled.12
    vnd.ms-excel.sheet.binary.macroEnabled.12`,
  ),
  Video: under(
    'video/',
    `3g2 3gp aaf asf avchd avi drc flv m2v m3u8 m4p m4v mkv mng mov mp2 mp4 mpe mpeg mpg mpv mxf nsv ogg
    ogv qt rm rmvb roq svi vob webm wmv yuv quicktime x-flv`,
  ),
  ZIP: under(
    'application/',
    `gzip zip x-archive x-tar x-compress x-bzip x-lzip x-lz4 x-lzma x-lzop x-xz x-webarchive`,
  ),
} satisfies Partial<Record<IconName, string[]>>;

/**
 * Object.entries types its keys as plain strings, which is why the map below casts them back to
 * this type.
 */
type FileIconName = keyof typeof TYPES_BY_ICON;

// A map, since the sender chooses the type and an object would answer to "constructor".
const ICON_BY_TYPE = new Map(
  Object.entries(TYPES_BY_ICON).flatMap(([icon, types]) =>
    types.map((type) => [type, icon as FileIconName] as const),
  ),
);

/**
 * The match is exact, letter case and parameters included: 'text/plain' gives Code, but
 * 'text/plain; charset=utf-8' gives OtherFileIcon. So do a missing type and images such as
 * 'image/png', which have no entry in the table.
 */
export const getFileIconName = (mimeType = '') => ICON_BY_TYPE.get(mimeType) ?? 'OtherFileIcon';
