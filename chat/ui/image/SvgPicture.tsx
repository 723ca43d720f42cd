import { Component, useEffect, useId, useState } from 'react';
import { fetchText, type JsxAST, SvgAst } from 'react-native-svg';
import { useStableCallback } from '../../root/useStableCallback';
import { parseSafeSvg } from './parseSafeSvg';

const FILL = { height: '100%', width: '100%' };

interface Outcome {
  onError: (error: unknown) => void;
  onLoad: () => void;
}

/** An error boundary: the vector views throw while they draw, so only a drawn picture counts as loaded. */
class Drawing extends Component<Outcome & { picture: JsxAST }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidMount() {
    if (!this.state.failed) this.props.onLoad();
  }

  override componentDidCatch(error: unknown) {
    this.props.onError(error);
  }

  override render() {
    return this.state.failed ? null : <SvgAst ast={this.props.picture} override={FILL} />;
  }
}

async function readDocument(uri: string) {
  const [, header, data] = /^data:([^,]*),(.*)$/is.exec(uri) ?? [];
  if (header === undefined || data === undefined) return (await fetchText(uri)) ?? '';
  // The phone cannot fetch a data address. Its text may hold a bare "%", as in `width="100%"`.
  const text = data.replace(/(?:%[\da-f]{2})+/gi, decodeURIComponent);
  if (!/;base64$/i.test(header)) return text;
  return new TextDecoder().decode(Uint8Array.from(atob(text), (byte) => byte.charCodeAt(0)));
}

/** Draws the SVG document at `uri` over its parent. Key it by the address. */
export function SvgPicture({ onError, onLoad, uri }: Outcome & { uri: string }) {
  const idPrefix = `svg${useId().replace(/\W/g, '')}-`;
  const [picture, setPicture] = useState<JsxAST>();
  const fail = useStableCallback(onError);

  useEffect(() => {
    let isWanted = true;
    readDocument(uri)
      .then((document) => isWanted && setPicture(parseSafeSvg(document, idPrefix)))
      .catch((error) => isWanted && fail(error));
    return () => {
      isWanted = false;
    };
  }, [fail, idPrefix, uri]);

  return picture ? <Drawing onError={fail} onLoad={onLoad} picture={picture} /> : null;
}
