/*
 * Lays out the text input in its variants, from one with title, description and icon to one
 * without an outline, then the search field, selection marks and a picture under a fading edge.
 * Nothing here keeps what is typed.
 */
import { StyleSheet } from 'react-native';
import { Edit, ImageBackground, Input, Pin, SearchInput, SelectionCircle, useTheme } from '../../chat';
import { ClippingFadeBottom } from '../../chat/testing/workbench';
import { picture } from '../../clients/chat/testing';
import { State, States } from '../States';

export default function Inputs() {
  const { semantics } = useTheme().theme;
  // Starting texts go in through `defaultValue`, which leaves the inputs uncontrolled: they can be
  // typed in without any state on this page. A `value` would pin the text unless a change handler
  // updated it.
  return (
    <States>
      <State name="With all its parts">
        <Input
          description="Everyone in the group sees it"
          infoText="Up to 50 letters"
          LeadingIcon={Edit}
          placeholder="Name of the group"
          title="Name"
        />
      </State>
      <State name="Error and success">
        <Input defaultValue="?" errorMessage="Use at least two letters" state="error" />
        <Input defaultValue="Family" state="success" successMessage="Saved" />
      </State>
      <State name="Not editable; without an outline">
        <Input defaultValue="Family" editable={false} helperText={false} TrailingIcon={Pin} />
        <Input helperText={false} placeholder="Ask a question" variant="ghost" />
      </State>
      <State edgeToEdge name="Search">
        <SearchInput />
        <SearchInput defaultValue="Rose" />
      </State>
      <State name="Selection marks; a picture behind a fading edge" row>
        <SelectionCircle selected />
        <SelectionCircle selected={false} />
        <ImageBackground source={{ uri: picture(4) }} style={styles.picture}>
          <ClippingFadeBottom backgroundColor={semantics.backgroundCoreApp} />
        </ImageBackground>
      </State>
    </States>
  );
}

/**
 * React Native takes no size from a picture given by `uri`, so both sides have to be set here.
 */
const styles = StyleSheet.create({ picture: { height: 56, width: 160 } });
