export { EmailMultiInput } from "components/sharing/dialog/email-multi-input";
