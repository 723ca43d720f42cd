interface Build {
  Manufacturer: string;
  Brand: string;
  Model: string;
}

/** Names the brand only where it is not the manufacturer's own name. */
export function deviceText({ Manufacturer, Brand, Model }: Build): string {
  const maker =
    Manufacturer.toLowerCase() === Brand.toLowerCase() ? Manufacturer : `${Manufacturer} ${Brand}`;
  return `${maker} ${Model}`;
}
