import { drawIcon, drawOutline } from './drawIcon';

const CHEVRON = 'M12.5 3.75 6.25 10l6.25 6.25';
const CONNECTOR_BOX = '0 0 16 48';

export const ArrowBoxLeft = drawOutline({
  line: 'M8.75 3.125h-3a2 2 0 0 0-2 2v9.75a2 2 0 0 0 2 2h3M8.75 10h8.75M14.375 6.875 17.5 10l-3.125 3.125',
  mirrorIn: 'rtl',
});
export const ArrowUp = drawIcon({ line: 'M10 16.5v-13M4.5 9 10 3.5 15.5 9' });
export const ArrowUpRight = drawOutline({ line: 'M5 15 15 5M6.875 5H15v8.125', mirrorIn: 'rtl', size: 16 });
export const ChevronLeft = drawOutline({ line: CHEVRON, mirrorIn: 'rtl' });
export const ChevronRight = drawOutline({ line: CHEVRON, mirrorIn: 'ltr' });
export const ChevronUp = drawIcon({ line: 'M3.75 13 10 6.75 16.25 13' });
export const CurveLineLeftUp = drawOutline({
  line: 'M1.875 8.75 8.125 2.5v3.75c5.5 0 10 4 10 10-2.2-3-5.5-5-10-5V15Z',
  mirrorIn: 'rtl',
});
export const ArrowShareLeft = CurveLineLeftUp;
export const Down = drawIcon({ line: 'M10 3.5v13M4.5 11l5.5 5.5 5.5-5.5' });
export const Reload = drawIcon({ line: 'M16.5 12.25a6.75 6.75 0 1 1-1.6-7L17 7.5M17 3.25V7.5h-4.25' });
export const Resend = drawIcon({
  line: 'M3.25 9.25A6.8 6.8 0 0 1 15 5.4l1.75 1.85M16.75 3.5v3.75H13M16.75 10.75A6.8 6.8 0 0 1 5 14.6l-1.75-1.85M3.25 16.5v-3.75H7',
});
export const SendRight = drawIcon({
  line: 'M18.1 10 3.8 2.7 6.25 10 3.8 17.3ZM6.25 10h5',
  fixedWidth: true,
  mirrorIn: 'rtl',
  testID: 'send-right',
});
export const Share = drawIcon({
  line: 'M10 12V2.5M7 5.25l3-3 3 3M6.5 8H6a2 2 0 0 0-2 2v5.5a2 2 0 0 0 2 2h8a2 2 0 0 0 2-2V10a2 2 0 0 0-2-2h-.5',
});

// Named for the side of the screen that they stand on, so they are never mirrored.
export const ReplyConnectorLeft = drawOutline({ line: 'M1 0v21a15 15 0 0 0 15 15', viewBox: CONNECTOR_BOX });
export const ReplyConnectorRight = drawOutline({ line: 'M15 0v21A15 15 0 0 1 0 36', viewBox: CONNECTOR_BOX });
