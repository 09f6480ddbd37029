import { Avatar } from '../kit';

interface PrivateRequestAvatarProps {
  name: string;
  uri: string | null | undefined;
}

/** The picture of a request's writer. */
export const PrivateRequestAvatar = ({ name, uri }: PrivateRequestAvatarProps) => (
  <Avatar isPrivate size={44} name={name} uri={uri} />
);
