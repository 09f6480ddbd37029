import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Viewer } from '@/ui/chat/screens';
import { ownOpening, type ViewerParams } from '@/ui/common/open-viewer';

/** Where the route leads after a reload or from a link: to the message in its chat. */
const besides = ({ chat, seq = '' }: ViewerParams): Href =>
  chat ? { pathname: '/chat/[id]', params: { id: chat, seq } } : '/';

export default function ViewerRoute() {
  const params = useLocalSearchParams() as ViewerParams;
  const [own] = useState(() => ownOpening(params));
  return own ? <Viewer params={own} /> : <Redirect href={besides(params)} />;
}
