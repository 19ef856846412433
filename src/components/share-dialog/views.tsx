export { EmailMultiInput } from "components/share-dialog/email-multi-input";
