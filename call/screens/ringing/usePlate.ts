import { createStyles } from '../../providers/theme/createStyles';

const useStyles = createStyles(({ colors, variants }) => ({
  plate: {
    alignSelf: 'center',
    backgroundColor: colors.sheetOverlay,
    borderRadius: variants.borderRadiusSizes.sm,
    paddingHorizontal: variants.spacingSizes.sm,
    paddingVertical: variants.spacingSizes.xs,
  },
}));

/** The style that keeps a light text readable on a bright photo or camera picture, which itself stays undimmed. */
export function usePlate(isOverPicture: boolean) {
  const { plate } = useStyles();
  return isOverPicture && plate;
}
