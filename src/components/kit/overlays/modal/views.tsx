import type { ModalId } from "app/frame/modal/core";
import { Transition } from "components/kit/layout/transition/views";
import { type FrameProps, ModalFrame, ModalOpenContext } from "components/kit/overlays/modal/frame";
import { Portal } from "components/kit/overlays/portal/views";
import { useLingering } from "headless/frames";
import { dispatch } from "store/events";
import type { Modals } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

const ANIMATION_MS = 400;

export function useModalProps<Id extends ModalId>(id: Id): Modals[Id] | undefined {
  return (useSub as (sub: "modal/props", id: Id) => Modals[Id] | undefined)("modal/props", id);
}

interface ModalProps extends FrameProps {
  /** Decides where there is no id. */
  readonly open?: boolean;
  /** Plays for 400 ms both ways. */
  readonly animation?: "modal" | "fade";
}

/** Shows its frame while its id is open. Mounted by the feature that owns the id. */
export const Modal: View<ModalProps> = ({ id, ...props }) =>
  id ? <NamedModal id={id} {...props} /> : <ShownModal {...props} />;

const NamedModal: View<ModalProps & { id: ModalId }> = (props) => (
  <ShownModal
    {...props}
    open={useSub("modal/open", props.id)}
    onClose={props.onClose ?? (() => dispatch(["modal/close", props.id]))}
  />
);

const ShownModal: View<ModalProps> = ({ open = false, animation, ...frame }) => {
  const playing = useLingering(open && animation !== undefined, ANIMATION_MS);
  // Nothing stays in the page while it is closed, so that the one opened last lies on top.
  if (!open && !playing) return null;
  const content = open && <ModalFrame {...frame} />;
  return (
    <Portal>
      <ModalOpenContext value={open}>
        {animation ? (
          <Transition id={frame.id ?? "modal"} animation={animation} timeout={ANIMATION_MS}>
            {content}
          </Transition>
        ) : (
          content
        )}
      </ModalOpenContext>
    </Portal>
  );
};
