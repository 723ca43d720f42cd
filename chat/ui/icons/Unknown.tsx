import type { IconProps } from './IconProps';
import { RootPath, RootSvg } from './RootSvg';

const QUESTION_MARK =
  'M6 8a6 6 0 1 1 9.6 4.8C13.7 14.2 13 14.8 13 17h-3c0-3.5 1.7-5 3.8-6.6A3 3 0 1 0 9 8ZM10 19h3v3h-3Z';

export function Unknown({ fill, pathFill, stroke, ...surface }: IconProps) {
  return (
    <RootSvg {...surface}>
      <RootPath d={QUESTION_MARK} fill={fill} pathFill={pathFill} stroke={stroke} />
    </RootSvg>
  );
}
